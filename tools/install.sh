#!/usr/bin/env bash
# Installs what this Debian machine lacks for building and playing. Sourced by tools/build.sh.
packages="g++ cmake ninja-build mold ccache pkg-config python3
    libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev libvorbis-dev libgles-dev libegl-dev libgl1-mesa-dri
    libfontconfig-dev fonts-wqy-microhei libcurl4-openssl-dev|libcurl4-gnutls-dev|libcurl4-nss-dev zlib1g-dev
    nlohmann-json3-dev libsecret-1-dev libcairo2-dev libpango1.0-dev libzip-dev libcpp-httplib-dev libssl-dev libcrypt-dev
    libgtest-dev libbenchmark-dev"

there=" $(dpkg-query -W -f '${Package}:${db:Status-Status} ')"
missing=()
for package in $packages; do
    # Any of several flavours does.
    [[ $there == *" "@($package)":installed "* ]] || missing+=("${package%%|*}")
done

# Waits for its turn: a desktop begins to update itself soon after the start.
apt_get() {
    local locks=(/var/lib/apt/lists/lock /var/cache/apt/archives/lock /var/lib/dpkg/lock{,-frontend})
    while stat -c ':%i 0 EOF' "${locks[@]}" 2>/dev/null | grep -qFf - /proc/locks; do
        [ "$told" ] || echo "Waiting for another program that installs packages"
        told=yes
        sleep 1
    done
    $([ "$(id -u)" = 0 ] || echo sudo) env DEBIAN_FRONTEND=noninteractive apt-get -qq "$@"
}

if [ "$missing" ]; then
    echo "Installing: ${missing[*]}"
    # What others offer may be out of reach without harm to these.
    apt_get update || true
    apt_get install -y --no-install-recommends --no-remove "${missing[@]}" || {
        echo "Without these packages it can't be built. As root: apt-get install ${missing[*]}" >&2
        exit 1
    }
fi
