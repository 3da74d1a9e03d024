# What ./run, ./test and tools/windows.sh share: it installs what building the program needs, and builds it.

# Debian's packages, by what needs them.
packages_build=(
    cmake ninja-build g++ ccache nodejs npm libgtest-dev
    qt6-base-dev qt6-declarative-dev qt6-declarative-dev-tools qt6-svg-dev
    qt6-multimedia-dev qt6-webengine-dev qt6-webengine-dev-tools qtkeychain-qt6-dev libsecret-1-0 libsdl2-dev
    libavcodec-dev libavformat-dev librlottie-dev libcmark-gfm-dev libcmark-gfm-extensions-dev
    qml6-module-qtquick qml6-module-qtquick-window qml6-module-qtquick-controls qml6-module-qtquick-templates
    qml6-module-qtquick-layouts qml6-module-qtquick-shapes qml6-module-qtqml qml6-module-qtqml-models
    qml6-module-qtqml-workerscript qml6-module-qtmultimedia qml6-module-qtwebengine
    qt6-qpa-plugins qt6-image-formats-plugins libgl1-mesa-dri
    fonts-noto-core fonts-noto-color-emoji dbus dbus-x11
)
packages_test=(
    clang-format-19 gnome-keyring iproute2 pulseaudio qml6-module-qttest xvfb xauth xdotool g++-mingw-w64-x86-64-posix wine wine64
)

# What belongs to other packages on a Debian 12.
if [[ $(. /etc/os-release && echo "${VERSION_CODENAME:-}") != bookworm ]]; then
    packages_build+=(binutils-gold qt6-svg-plugins)
fi

# What tools/windows.sh builds with. Qt is there for its tools, which run here.
packages_windows=(
    cmake ninja-build make nasm g++ g++-mingw-w64-x86-64-posix nodejs npm dpkg-dev
    qt6-base-dev qt6-declarative-dev qt6-declarative-dev-tools qt6-shadertools-dev rapidjson-dev libstb-dev
)

# prepare build|test|windows
prepare() {
    local wanted=("${packages_build[@]}") missing=() package root=()
    [[ $1 != test ]] || wanted+=("${packages_test[@]}")
    [[ $1 != windows ]] || wanted=("${packages_windows[@]}")
    for package in "${wanted[@]}"; do
        # Node may also have been installed in another way than as a package.
        [[ $package =~ ^(nodejs|npm)$ ]] && command -v "${package/nodejs/node}" >/dev/null && continue
        dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
    done
    if ((${#missing[@]})); then
        echo "Installing: ${missing[*]}"
        [[ $EUID -eq 0 ]] || root=(sudo)
        "${root[@]}" apt-get update -qq
        "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq -o DPkg::Lock::Timeout=300 --no-install-recommends "${missing[@]}" \
            >/dev/null
    fi
    if [[ ! node_modules/.package-lock.json -nt package-lock.json ]]; then
        echo "Fetching the fonts, icons and media engine"
        npm ci --no-audit --no-fund --loglevel=error
        touch node_modules/.package-lock.json
    fi
}

# bring_livekit: builds a real media server for the tests, if a new enough Go is installed
bring_livekit() {
    local version=v1.13.3
    [[ ! -x build/livekit/server ]] || return 0
    if printf 'go1.26\n%s\n' "$(go env GOVERSION 2>/dev/null)" | sort -C -V; then
        echo "Building LiveKit $version"
        GOTOOLCHAIN=local GOBIN=$PWD/build/livekit go install "github.com/livekit/livekit-server/cmd/server@$version" ||
            echo "It could not be built: the tests livekit_… are left out"
    else
        echo "Without Go 1.26 there is no real media server: the tests livekit_… are left out"
    fi
}

# build [TARGET...]
build() {
    [[ -f build/dev/build.ninja ]] || cmake --preset dev >/dev/null
    cmake --build build/dev ${1:+--target "$@"}
}
