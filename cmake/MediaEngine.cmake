# The media engine is an ordinary shared library that comes in an npm package. On Linux it can only be loaded by a
# program that has the napi_* functions of a JavaScript host, though it never calls them. So each program gets empty
# ones.

if(NOT TAVU_HOST_ONLY)
    set(package linux-x64-gnu)
    if(WIN32)
        set(package win32-x64-msvc)
    endif()
    file(GLOB TAVU_MEDIA_ENGINE ${PROJECT_SOURCE_DIR}/node_modules/@livekit/rtc-ffi-bindings-${package}/*.node)
    if(NOT TAVU_MEDIA_ENGINE)
        message(FATAL_ERROR "The media engine is missing: run npm ci")
    endif()
endif()

if(NOT WIN32 AND NOT TAVU_HOST_ONLY)
    set(stubs ${CMAKE_BINARY_DIR}/media-engine-stubs)
    execute_process(COMMAND ${CMAKE_NM} -D --undefined-only ${TAVU_MEDIA_ENGINE}
        OUTPUT_VARIABLE undefined COMMAND_ERROR_IS_FATAL ANY)
    string(REGEX MATCHALL "napi[a-z0-9_]*" functions "${undefined}")
    list(REMOVE_DUPLICATES functions)
    set(source "#include <cstdlib>\n")
    set(exported "{\npa_context_get_server_info;\n")
    foreach(function ${functions})
        string(APPEND source "extern \"C\" __attribute__((visibility(\"default\"))) void ${function}() { std::abort(); }\n")
        string(APPEND exported "${function};\n")
    endforeach()
    file(CONFIGURE OUTPUT ${stubs}.cpp CONTENT "${source}" @ONLY)
    file(CONFIGURE OUTPUT ${stubs}.list CONTENT "${exported}};\n" @ONLY)

    # The engine also looks for sound devices, which the program handles itself, and crashes when PulseAudio has none. So
    # in our copy it looks for a library that doesn't exist.
    set(copy ${CMAKE_BINARY_DIR}/media-engine.so)
    execute_process(COMMAND ${CMAKE_COMMAND} -E env LC_ALL=C sed "s/libpulse\\.so\\.0/libpulse.none/" ${TAVU_MEDIA_ENGINE}
        OUTPUT_FILE ${copy}.new COMMAND_ERROR_IS_FATAL ANY)
    file(COPY_FILE ${copy}.new ${copy} ONLY_IF_DIFFERENT)
    set(TAVU_MEDIA_ENGINE ${copy})
endif()

# For every program that loads the engine. The stubs must lie in the program itself, and so must what mends the sound
# system's library.
function(tavu_media_engine_stubs target)
    if(WIN32)
        return()
    endif()
    target_sources(${target} PRIVATE ${CMAKE_BINARY_DIR}/media-engine-stubs.cpp
        ${PROJECT_SOURCE_DIR}/src/platform/media/SoundServerInfo.cpp)
    target_link_options(${target} PRIVATE -Wl,--dynamic-list=${CMAKE_BINARY_DIR}/media-engine-stubs.list)
endfunction()
