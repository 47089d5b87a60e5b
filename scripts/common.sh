# Functions for ./play, ./test and .ci/run.

# Installs missing packages from packages.txt.
install_packages() {
  local missing
  missing=$(grep -vE '^(#|$)' packages.txt | while read -r package; do
    dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || echo "$package"
  done)
  [ -z "$missing" ] && return
  echo "Installing:" $missing
  local sudo=""
  [ "$(id -u)" = 0 ] || sudo=sudo
  $sudo apt-get update -qq
  DEBIAN_FRONTEND=noninteractive $sudo apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# configure_and_build PRESET TARGET...
configure_and_build() {
  local preset=$1
  shift
  [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" >/dev/null
  cmake --build "build/$preset" --target "$@"
}
