// Whose light it may be: the instructor's own, the show's, or the glow behind him.
#property color _HisColor FFFFFF
#property color _ShowColor 7FC4FF
#property color _AuraColor 000000
