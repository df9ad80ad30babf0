# Sourced by ./play and ./check: installs the Debian packages that are missing, and builds.

cd "$(dirname "${BASH_SOURCE[0]}")/.."
if [ -t 1 ] && [ "$SUDO_UID" = "$(stat -c %u .)" ]; then
  echo "Leave out sudo: it is asked for when needed" >&2  # or all that is built would be root's
  exit 1
fi
export PYTHONUTF8=1  # whatever the system's own encoding is
[ -n "$CCACHE_DIR" ] || [ -w "$HOME" ] || export CCACHE_DIR=$PWD/build/ccache

# As many at once as there are cores and memory for: a compiler takes up to 1.3 GB.
memory=$(awk '/^MemAvailable/ {print int($2 / 1024)}' /proc/meminfo)
limit=$(cat /sys/fs/cgroup/memory.max 2>/dev/null || true)  # a container's own, or "max"
[[ $limit =~ ^[0-9]+$ ]] && ((limit >> 20 < memory)) && memory=$((limit >> 20))
jobs=$((memory / 1500))
[ "$jobs" -le "$(nproc)" ] || jobs=$(nproc)
[ "$jobs" -ge 1 ] || jobs=1

missing=()
for package in $(sed 's/#.*//' tools/packages.txt); do
  dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'install ok installed' || missing+=("$package")
done
if [ ${#missing[@]} -gt 0 ]; then
  echo "Installing missing Debian packages: ${missing[*]}"
  # In a terminal apt shows how far it is; logs stay short.
  [ -t 1 ] && shown=/dev/stdout || shown=/dev/null
  # `su` keeps the user's PATH. A fresh machine looks for updates by itself: wait for that.
  install="export PATH=\$PATH:/usr/sbin:/sbin DEBIAN_FRONTEND=noninteractive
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
    # Who types it in two terminals builds once.
    flock -n 9 || { echo "Waits for the build in another terminal."; flock 9; }
    if [ ! -e "build/$preset/.ninja_log" ]; then
      echo "The first build takes some $(((minutes + jobs - 1) / jobs)) minutes on this machine."
    fi
    cmake --preset "$preset" >/dev/null
    if [ -t 1 ]; then
      NINJA_STATUS='%p ' ninja -C "build/$preset" -j"$jobs" "$@"  # one line, written anew
    else
      ninja -C "build/$preset" -j"$jobs" --quiet "$@"
    fi
  } 9>"build/$preset.lock"
}
