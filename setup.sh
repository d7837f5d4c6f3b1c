# Sourced by ./play, ./test and content/speak: installs what the system lacks, or says in one line what to run.
# Each need is "a file or command that proves it : Debian's package". Other systems keep libraries and typefaces elsewhere: there only
# commands are asked for, and the game says itself what it doesn't find.

export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1
# Only root finds ldconfig by itself.
PATH=$PATH:/usr/sbin:/sbin

# Runs a command when no other start is at it: two at once would write into each other's files. Not every system and disk has locks.
alone() { if flock -o setup.sh true 2>/dev/null; then flock -o setup.sh "$@"; else "$@"; fi; }

need() {
  local missing=() proof package apt
  apt=$(command -v apt-get)
  for pair in "$@"; do
    proof=${pair%%:*} package=${pair##*:}
    case $proof in
      lib*) [ -z "$apt" ] || ldconfig -p 2>/dev/null | grep -q "$proof" || missing+=("$package") ;;
      /*) [ -z "$apt" ] || [ -e "$proof" ] || missing+=("$package") ;;
      # An older one doesn't do: it answers with an error here.
      dotnet) dotnet --version >/dev/null 2>&1 || missing+=("$package") ;;
      *) command -v "$proof" >/dev/null || missing+=("$package") ;;
    esac
  done
  [ ${#missing[@]} -eq 0 ] && return 0
  [ -n "$apt" ] || { echo "Please install these, or what your system calls them: ${missing[*]}"; return 1; }
  # A system that has just started may be updating itself; apt-get waits for that only while it installs.
  [ "$(id -u)" -eq 0 ] && while LC_ALL=C apt-get update 2>&1 | grep -q 'Could not get lock'; do sleep 1; done
  # Debian has no .NET of its own.
  if ! dotnet --version >/dev/null 2>&1 && ! apt-cache show dotnet-sdk-10.0 >/dev/null 2>&1; then
    echo "Please install the .NET SDK 10 first; your system's packages don't have it: https://dotnet.microsoft.com/download"
    return 1
  fi
  if [ "$(id -u)" -eq 0 ]; then
    echo "Installing what the system lacks: ${missing[*]}"
    local log; log=$(mktemp)
    if ! DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends -o DPkg::Lock::Timeout=600 "${missing[@]}" >"$log" 2>&1; then
      tail -n 5 "$log"; echo "That failed; the whole log is in $log."; return 1
    fi
    rm -f "$log"
  else
    echo "Please run this once, then start again:  sudo apt-get install ${missing[*]}"
    return 1
  fi
}

# Builds a project quietly; prints the errors when there are any.
build() {
  local log; log=$(mktemp)
  if ! alone dotnet build "$1" -c Release -v q --nologo >"$log" 2>&1; then
    grep -E 'error' "$log" | sort -u | head -n 20; echo "$1 doesn't build."; rm -f "$log"; return 1
  fi
  rm -f "$log"
}

# Releases name the files of M PLUS differently, but its documents lie in one place.
common=(
  libGL.so.1:libgl1 libEGL.so.1:libegl1 libX11.so.6:libx11-6 libXext.so.6:libxext6 libXcursor.so.1:libxcursor1 libXi.so.6:libxi6
  libXrandr.so.2:libxrandr2 libXss.so.1:libxss1 libxkbcommon.so.0:libxkbcommon0 libGLX_mesa.so.0:libglx-mesa0
  /usr/share/doc/fonts-mplus:fonts-mplus /usr/share/fonts/truetype/vlgothic:fonts-vlgothic
)
