#!/usr/bin/env bash
# Builds the program for Windows with mingw-w64, on a Debian 13: first Qt and the other libraries, from Debian's
# sources, then the program. build/windows/program is the folder that runs on Windows.
set -euo pipefail
cd "$(dirname "$0")/.."
source tools/prepare.sh

prepare windows
mkdir -p build/windows/src
out=$(cd build/windows && pwd -P)
libraries=$out/prefix
host=/usr/lib/x86_64-linux-gnu/cmake # Qt's tools that run here

# library PACKAGE COMMAND...: builds the package's source with the command. What is built stays built.
library() {
    local package=$1 source
    shift
    [[ ! -e $out/$package.done ]] || return 0
    echo "Building $package"
    (cd "$out/src" && apt-get source -qq "$package")
    source=$(echo "$out/src/$package"-[0-9]*/)
    source=${source%/}
    "$@" >"$out/$package.log" 2>&1 || { tail -40 "$out/$package.log"; return 1; }
    touch "$out/$package.done"
}

# with_cmake [OPTION...]: its target is $target, or everything
with_cmake() {
    cmake -G Ninja -S "$source" -B "$out/$package" -DCMAKE_TOOLCHAIN_FILE="$toolchain" -DCMAKE_BUILD_TYPE=Release \
        -DCMAKE_INSTALL_PREFIX="$libraries" -DCMAKE_PREFIX_PATH="$libraries" "$@" &&
        cmake --build "$out/$package" --target "${target:-all}" &&
        cmake --install "$out/$package"
}

# Without what no view of the program uses.
qt_quick() {
    local unused='labs|qml(compiler|debug|dom|lint|test)|quick(controls(impl|testutils)?|dialogs|nativestyle|testutils)'
    sed -i -E "/add_subdirectory\(($unused)\)/d" "$source"/src/{,plugins/}CMakeLists.txt &&
        with_cmake -DQT_UNITY_BUILD=ON -DQT_UNITY_BUILD_BATCH_SIZE=16 \
            -DFEATURE_qml_{debug,preview,profiler,xmllistmodel}=OFF -DFEATURE_quick_{designer,particles}=OFF
}

# It looks for the compiler of shaders among the libraries for Windows, but that is a tool that runs here.
qt_multimedia() {
    local tool="Qt6ShaderToolsTools REQUIRED PATHS $host NO_CMAKE_FIND_ROOT_PATH"
    sed -i "s|(Qt6 COMPONENTS ShaderTools)|($tool)|" "$source/src/multimedia/CMakeLists.txt" &&
        sed -i '/add_subdirectory(resonance-audio)/d' "$source/src/CMakeLists.txt" &&
        with_cmake -DQT_UNITY_BUILD=ON -DFEATURE_{ffmpeg,spatialaudio}=OFF
}

keychain() {
    # Only Microsoft's compiler knows this option.
    sed -i 's| /utf-8||' "$source/qtkeychain/CMakeLists.txt" &&
        with_cmake -DBUILD_WITH_QT6=ON -DBUILD_TRANSLATIONS=OFF
}

# The program reads and writes few kinds of sound files.
ffmpeg() (
    mkdir -p "$out/ffmpeg" && cd "$out/ffmpeg" &&
        "$source/configure" --prefix="$libraries" --target-os=mingw32 --arch=x86_64 \
            --cross-prefix=x86_64-w64-mingw32- --extra-ldflags=-static --enable-shared --disable-static \
            --disable-autodetect --disable-everything --disable-programs --disable-doc --disable-network \
            --disable-avdevice --disable-avfilter --disable-swscale --enable-demuxer=wav,mp3 \
            --enable-decoder=aac,mp3float,pcm_s16le --enable-encoder=aac --enable-muxer=ipod &&
        make -j "$(nproc)" && make install
)

# -fno-lifetime-dse: its VArenaAlloc::reset() reads the members of an object that it has just destroyed, which the
# compiler otherwise takes for lost.
rlottie() {
    ln -sfn /usr/include/{rapidjson,stb} "$libraries/include" # headers only, the same for all systems
    local flags="-I$libraries/include -DLOT_BUILD -Dulong=size_t -Wno-free-nonheap-object -fno-lifetime-dse"
    target=rlottie with_cmake -DLOTTIE_MODULE=OFF -DBUILD_SHARED_LIBS=OFF -DLIB_INSTALL_DIR=lib \
        -DCMAKE_CXX_FLAGS="$flags"
}

# Qt is built without drawing tablets (tabletevent), as Debian's source lacks the header that they need.
toolchain=$PWD/cmake/mingw-w64.cmake
library qt6-base with_cmake -DQT_HOST_PATH=/usr -DQT_HOST_PATH_CMAKE_DIR="$host" -DQT_BUILD_EXAMPLES=OFF \
    -DQT_BUILD_TESTS=OFF -DQT_GENERATE_SBOM=OFF -DFEATURE_pkg_config=OFF \
    -DFEATURE_{dbus,direct2d1_1,printsupport,sql,tabletevent,widgets}=OFF
toolchain=$libraries/lib/cmake/Qt6/qt.toolchain.cmake
library qt6-declarative qt_quick
library qt6-svg with_cmake
library qt6-imageformats with_cmake
library qt6-multimedia qt_multimedia
library qtkeychain keychain
library libsdl2 with_cmake -DSDL_STATIC=OFF
library ffmpeg ffmpeg
library rlottie rlottie
library cmark-gfm with_cmake -DCMARK_TESTS=OFF

# The media engine for Windows, beside the one for Linux.
engine=@livekit/rtc-ffi-bindings-win32-x64-msvc
file=$(npm pack --silent --pack-destination "$out" \
    "$engine@$(node -p "require('./package.json').optionalDependencies['$engine']")")
mkdir -p "node_modules/$engine"
tar -xzf "$out/${file##*/}" --strip-components=1 -C "node_modules/$engine"

# Without web pages, as Qt WebEngine can't be built with mingw-w64.
cmake --preset release -B "$out/tavu" -DCMAKE_TOOLCHAIN_FILE="$toolchain" -DTAVU_WEBVIEW=OFF \
    -DCMAKE_CXX_FLAGS=-DLOT_BUILD # for rlottie's headers
cmake --build "$out/tavu" --target tavu_app app
rm -rf "$out/program" # what an earlier build had and this one hasn't
cmake --install "$out/tavu" --prefix "$out/program"

# The licences of what others wrote and lies there, each under its package's name.
licences=$out/program/licences
mkdir "$licences"
(cd "$out/src" && cp --parents */debian/copyright "$licences")
(cd /usr/share/doc && cp --parents g++-mingw-w64-x86-64-posix/copyright "$licences")
(cd node_modules && cp --parents {@expo-google-fonts/tajawal,@react-native-vector-icons/material-icons}/LICENSE* \
    {country-flag-icons,super-tiny-icons,unicode-emoji-json}/LICENSE "$licences")
cp /usr/share/common-licenses/{Apache-2.0,GPL-2,GPL-3,LGPL-2.1,LGPL-3} "$licences" # the media engine's is the first
echo "The program is in build/windows/program"
