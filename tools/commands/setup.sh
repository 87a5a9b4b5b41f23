# Sourced by the commands: installs what is missing and builds one of the two kinds.

cd "$(dirname "${BASH_SOURCE[0]}")/../.." || exit 1

# What sudo builds in a player's own folder belongs to root, and without sudo nothing could be built there any more.
# The root of a container or of a build server was not called by sudo, or not by the folder's owner.
if [ "$(id -u)" = 0 ] && [ "${SUDO_UID:-0}" != 0 ] && [ "$(stat -c %u .)" = "$SUDO_UID" ]; then
	echo "Please start this without sudo. It asks for your password itself if packages are missing." >&2
	return 1
fi

# A fresh Debian has none of the packages; a prepared machine has all and is asked nothing.
install_packages() {
	local missing=() package as_root=
	for package in $(<packages.txt); do
		dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
	done
	[ ${#missing[@]} = 0 ] && return
	[ "$(id -u)" = 0 ] || as_root=sudo
	echo "Installing ${#missing[@]} packages: ${missing[*]}"
	command -v "${as_root:-env}" >/dev/null &&
		$as_root apt-get update -qq &&
		$as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null &&
		return
	[ -z "$as_root" ] || sudo -n true 2>/dev/null ||
		echo "Without sudo, an administrator has to do it: apt-get install --no-install-recommends ${missing[*]}" >&2
	return 1
}

# build FOLDER [cmake options...] -- [targets...]
build() {
	local folder=$1 options=()
	shift
	while [ $# -gt 0 ] && [ "$1" != -- ]; do options+=("$1"); shift; done
	shift
	# A build knows its place by its full path: after a move, or in a copy, it begins anew.
	[ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null)" -ef . ] || rm -rf "$folder"
	[ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "${options[@]}" >/dev/null || return
	# On a terminal one line tells how far it is.
	[ -t 1 ] || set -- --quiet "$@"
	(cd "$folder" && NINJA_STATUS='Building: %f of %t, ' ninja "$@")
}
