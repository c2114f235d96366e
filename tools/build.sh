#!/usr/bin/env bash
# Builds with what Debian has, whatever else this machine has or prefers. Sourced by ./run and ./test.
export PATH=/usr/bin:/bin:$PATH
unset LD_LIBRARY_PATH TMPDIR CDPATH
. tools/install.sh

# Compilers and players keep things at home.
HOME=~
[ -w ~ ] || HOME=$PWD/.cache/home
export HOME
mkdir -p ~

# So many at once as there is memory for: a compiler or a test takes up to 0.7 GB. A container may have less than its
# machine.
memory=$({
    sed -n 's/^MemAvailable: *\(.*\) kB/\1000/p' /proc/meminfo
    cat /sys/fs/cgroup/memory.max /sys/fs/cgroup/memory/memory.limit_in_bytes
} 2>/dev/null | grep -x '[0-9]*' | sort -n | head -1)
at_once=$((memory / 700000000)) cores=$(nproc)
at_once=$((at_once < 1 ? 1 : at_once > cores ? cores : at_once))

# Runs a command that sees Debian's programs and libraries alone.
debian() {
    env -i HOME="$HOME" PATH=/usr/bin:/bin TERM="$TERM" LANG="$LANG" ZQ_STRICT="$ZQ_STRICT" "$@"
}

# prepare FOLDER [OPTION...]: makes a folder ready for building. Others wait until `built` was called.
prepare() {
    local folder=$1 made_for
    exec 8<.
    flock -n 8 || { echo "Waiting for another ./run or ./test that builds here" && flock 8; } || true

    [ ! -e "$folder" ] || [ -w "$folder" ] || {
        echo "Delete $PWD/$folder first: it belongs to somebody else" >&2
        exit 1
    }

    # In another place, with other libraries (their names hold their versions), or after the clock ran ahead it is made
    # anew. What was compiled before comes from ccache, and the pictures stay.
    made_for="$PWD $(dpkg-query -W -f '${Package} ${Depends} ' ${packages//|/ } 2>/dev/null | sed 's/ ([^)]*)//g')"
    if [ "$(cat "$folder/made_for" 2>/dev/null)" != "$made_for" ] ||
        [ "$(find "$folder/.ninja_log" -newermt now 2>/dev/null)" ]; then
        mkdir -p "$folder"
        find "$folder" -path "$folder/art/res" -prune -o ! -type d -exec rm -f {} +
        echo "$made_for" >"$folder/made_for"
    fi
    # What has a date of tomorrow would be built again and again.
    find . "$folder" \( -name .git -o -path './build*' \) -prune -o -newermt now -exec touch -c {} + || true
    debian cmake -S . -B "$folder" -G Ninja "${@:2}" >/dev/null
}

# compile FOLDER TARGET...
compile() {
    debian cmake --build "$1" --parallel "$at_once" --target "${@:2}"
}

built() {
    exec 8<&-
}
