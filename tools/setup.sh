# Sourced by ./play and ./check: installs missing Debian packages and defines the function `build`.

cd -P "$(dirname "${BASH_SOURCE[0]}")/.."  # through a link, all paths would differ and everything be built anew
if [ -t 1 ] && [ "$SUDO_UID" = "$(stat -c %u .)" ]; then
  echo "Leave out sudo: it is asked for when needed" >&2  # otherwise root would own all build files
  exit 1
fi
export PYTHONUTF8=1  # whatever the system's own encoding is
# Debian's compilers, tools and libraries fit together. Conda's, for example, would otherwise be found first.
export PATH=/usr/sbin:/usr/bin:/sbin:/bin:$PATH
unset CXX LDFLAGS CMAKE_PREFIX_PATH CPATH CPLUS_INCLUDE_PATH LIBRARY_PATH
[ -n "$CCACHE_DIR" ] || [ -w "$HOME" ] || export CCACHE_DIR=$PWD/build/ccache

# The number of parallel compilers that cores and memory allow: most take less than 1 GB, some 2.5 GB.
memory=$(awk '/^MemAvailable/ {print int($2 / 1024)}' /proc/meminfo)
limit=$(cat /sys/fs/cgroup/memory.max 2>/dev/null || true)  # a container's limit, or "max"
[[ $limit =~ ^[0-9]+$ ]] && ((limit >> 20 < memory)) && memory=$((limit >> 20))
jobs=$((memory / 2000))
[ "$jobs" -le "$(nproc)" ] || jobs=$(nproc)
[ "$jobs" -ge 1 ] || jobs=1

missing=()
for package in $(sed 's/#.*//' tools/packages.txt); do
  dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'install ok installed' || missing+=("$package")
done
if [ ${#missing[@]} -gt 0 ]; then
  echo "Installing missing Debian packages: ${missing[*]}"
  # apt shows its progress in terminals only, which keeps logs short.
  [ -t 1 ] && shown=/dev/stdout || shown=/dev/null
  # A new machine may be updating itself: retry until apt is free.
  install="export DEBIAN_FRONTEND=noninteractive
    until apt-get update -q >$shown || [ \$((tries += 1)) -gt 12 ]; do sleep 5; done
    apt-get install -y -q -o DPkg::Lock::Timeout=300 -o Dpkg::Progress-Fancy=1 --no-install-recommends ${missing[*]} >$shown"
  if [ "$(id -u)" = 0 ]; then
    sh -c "$install"
  elif command -v sudo >/dev/null && sudo true; then
    sudo sh -c "$install"
  else
    echo "Root's password is needed for that."
    su -c "$install"
  fi
fi

# build <preset> <processor minutes from scratch> [<target>...]
build() {
  local preset=$1 minutes=$2
  shift 2
  mkdir -p build
  {
    # A build started in a second terminal waits for the first and then finds everything built.
    flock -n 9 || { echo "Waits for the build in another terminal."; flock 9; }
    # Where the build was made. CMake refuses one that was moved or copied together with the project.
    local place fresh=()
    place=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2>/dev/null || true)
    if ! [ "$place" -ef . ]; then
      echo "The first build takes some $(((minutes + jobs - 1) / jobs)) minutes on this machine."
      fresh=(--fresh)
    fi
    cmake --preset "$preset" "${fresh[@]}" >/dev/null
    if [ -t 1 ]; then
      NINJA_STATUS='%p ' ninja -C "build/$preset" -j"$jobs" "$@"  # progress on a single line
    else
      ninja -C "build/$preset" -j"$jobs" --quiet "$@"
    fi
  } 9>"build/$preset.lock"
}
