# Sourced by ./play and ./check: installs the Debian packages that are missing, and builds.

cd "$(dirname "${BASH_SOURCE[0]}")/.."
jobs=$(nproc)

missing=()
for package in $(sed 's/#.*//' tools/packages.txt); do
  dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'install ok installed' || missing+=("$package")
done
if [ ${#missing[@]} -gt 0 ]; then
  echo "Installing missing Debian packages: ${missing[*]}"
  as_root=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "Run this once as root, or install them yourself." >&2; exit 1; }
    as_root=(sudo)
  fi
  # In a terminal apt shows how far it is; logs stay short.
  [ -t 1 ] && shown=/dev/stdout || shown=/dev/null
  "${as_root[@]}" apt-get update -q >"$shown"
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
    apt-get install -y -q -o Dpkg::Progress-Fancy=1 --no-install-recommends "${missing[@]}" >"$shown"
fi

# build <preset> <processor minutes from scratch> [<target>...]
build() {
  local preset=$1 minutes=$2
  shift 2
  if [ ! -e "build/$preset/.ninja_log" ]; then
    echo "The first build takes some $(((minutes + jobs - 1) / jobs)) minutes on this machine."
  fi
  cmake --preset "$preset" >/dev/null
  if [ -t 1 ]; then
    NINJA_STATUS='%p ' ninja -C "build/$preset" -j"$jobs" "$@"  # one line, written anew
  else
    ninja -C "build/$preset" -j"$jobs" --quiet "$@"
  fi
}
