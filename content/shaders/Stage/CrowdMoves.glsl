// What a spectator does at a moment: one of six drawn poses, how far he leans, how high he hops.
#property float _Beats 0                 // of the song
#property vector _CrowdMood 0 0 0.5 0    // the stage holds its breath; a hit; power

const int REST = 0, BOUNCE = 1, CLAP = 2, WAVE = 3, UP = 4, TURN = 5;

// moves: 0 still, 1 swing, 2 bounce, 3 pump, 4 ripple, 5 clap. "late" is a share of a beat, "at" his place aside and his row.
vec3 act(int moves, float own, float late, vec2 at)
{
    float keen = fract(own * 7.13), beats = _Beats - late * own, part = fract(beats), hop = 4.0 * part * (1.0 - part);
    // Some always talk to a neighbour for two bars.
    int idle = fract(own * 3.7 + 0.31 * floor(_Beats / 8.0 + own)) > 0.82 ? TURN : REST;
    // They duck while everything holds its breath, and jump with the hit.
    if (_CrowdMood.x > 0.4) return vec3(BOUNCE, 0.0, -0.05 * _CrowdMood.x);
    if (_CrowdMood.y > 0.37) return vec3(UP, 0.0, 0.10 + 0.25 * sin(3.1415927 * min(1.0, (1.0 - _CrowdMood.y) * 1.7)));
    if (moves == 1) return vec3(keen > 0.45 ? WAVE : idle, 0.17 * sin(1.5707963 * (beats - 0.04 * at.x)), 0.0);
    if (moves == 2) return vec3(part < 0.45 ? BOUNCE : keen > 0.75 ? WAVE : idle, 0.05 * sin(3.1415927 * beats), 0.07 * hop);
    if (moves == 3) return vec3(part < 0.16 || part > 0.82 ? BOUNCE : keen > 0.3 ? UP : WAVE, 0.06 * sin(3.1415927 * beats), (0.10 + 0.14 * keen) * hop);
    if (moves == 4)
    {
        float wave = sin(1.5707963 * _Beats - 0.42 * abs(at.x) - 0.55 * at.y + 0.3 * own);
        return vec3(wave > 0.35 ? UP : wave > -0.2 ? BOUNCE : REST, 0.0, 0.2 * max(wave, 0.0));
    }
    if (moves == 5)
    {
        // Together on two and four.
        float two = fract(0.5 * (_Beats - 0.05 * own));
        return vec3(two > 0.48 && two < 0.68 ? CLAP : keen > 0.35 ? UP : BOUNCE, 0.04 * sin(3.1415927 * beats), 0.03 * hop);
    }
    return vec3(idle, 0.03 * sin(0.7853982 * beats + 6.3 * own), 0.0);
}
