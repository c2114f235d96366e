#!/usr/bin/env bash
# Installs what this Debian machine lacks for building and playing. Sourced by ./run and ./test.
packages="g++ cmake ninja-build mold ccache pkg-config python3
    libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev libvorbis-dev libgles-dev libegl-dev libgl1-mesa-dri
    libfontconfig-dev fonts-wqy-microhei libcurl4-openssl-dev zlib1g-dev nlohmann-json3-dev libsecret-1-dev
    libcairo2-dev libpango1.0-dev libzip-dev libcpp-httplib-dev libssl-dev libcrypt-dev libgtest-dev libbenchmark-dev"

missing=$(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $packages 2>/dev/null |
    awk -v all="$packages" '$2 == "installed" {there[$1] = 1}
        END {n = split(all, names, /[ \n]+/); for (i = 1; i <= n; i++) if (names[i] && !there[names[i]]) print names[i]}')
if [ -n "$missing" ]; then
    echo "Installing:" $missing
    as_root=$([ "$(id -u)" = 0 ] || echo sudo)
    $as_root apt-get update -qq
    DEBIAN_FRONTEND=noninteractive $as_root apt-get install -qq -y --no-install-recommends $missing
fi
