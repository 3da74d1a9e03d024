# How the folders of src/ become targets. Each links only the folders that it may use, so a wrong include doesn't build.

if(NOT TAVU_HOST_ONLY)
    find_package(Qt6 6.4 REQUIRED COMPONENTS Core Gui Network Qml Quick Svg Multimedia Test)
    if(TAVU_WEBVIEW)
        find_package(Qt6 REQUIRED COMPONENTS WebEngineQuick)
    endif()
    # By default it compiles the paths of the checkout into each test. Then ccache couldn't use another checkout's results.
    set_target_properties(Qt6::Test PROPERTIES INTERFACE_COMPILE_DEFINITIONS QT_TESTLIB_LIB)
    set(QT_QML_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/qml)
    add_compile_definitions(QT_NO_CAST_TO_ASCII QT_NO_CAST_FROM_BYTEARRAY QT_NO_FOREACH QT_NO_KEYWORDS)
    if(Qt6_VERSION VERSION_GREATER_EQUAL 6.5)
        add_compile_definitions(QT_WARN_DEPRECATED_UP_TO=0x060400) # Qt 6.4 lacks what replaces the rest
    endif()

    # Shell scripts around qmlcachegen and moc make them faster (see there).
    if(NOT CMAKE_HOST_WIN32)
        if(CCACHE)
            get_target_property(QMLCACHEGEN Qt6::qmlcachegen IMPORTED_LOCATION)
            configure_file(cmake/qmlcachegen.in ${CMAKE_BINARY_DIR}/qmlcachegen @ONLY)
        endif()
        get_target_property(MOC Qt6::moc IMPORTED_LOCATION)
        configure_file(cmake/moc.in ${CMAKE_BINARY_DIR}/moc @ONLY)
        set(quick_moc AUTOMOC_EXECUTABLE ${CMAKE_BINARY_DIR}/moc)
    endif()

    # Reading Qt's headers is most of the work of compiling. Here they are read once for all targets, which is possible
    # where all are compiled alike.
    if(UNIX)
        add_compile_options(-fPIC)
    endif()
    add_library(precompiled OBJECT ${PROJECT_SOURCE_DIR}/cmake/precompiled.cpp)
    target_link_libraries(precompiled PRIVATE Qt6::Qml)
    set(headers
        <QAbstractListModel> <QDateTime> <QFile> <QHash> <QJsonArray> <QJsonDocument> <QJsonObject> <QList>
        <QQmlEngine> <QRegularExpression> <QSet> <QStringList> <QTimer> <QUrl> <QVariantMap>
        <algorithm> <chrono> <coroutine> <functional> <memory> <optional> <ranges> <variant>)
    target_precompile_headers(precompiled PRIVATE ${headers})
    # The precompiled header differs in some bytes each time that it is built. This file tells ccache when it is the same.
    get_target_property(qt Qt6::Core LOCATION)
    file(TIMESTAMP ${qt} built)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/CMakeFiles/precompiled.dir/cmake_pch.hxx.gch.sum
        CONTENT "${headers} Qt ${built}\n" @ONLY)
endif()

# A folder without views.
function(tavu_library name)
    cmake_parse_arguments(ARG "" "" "SOURCES;LINKS" ${ARGN})
    add_library(${name} STATIC ${ARG_SOURCES})
    set_target_properties(${name} PROPERTIES AUTOMOC ON ${quick_moc})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${ARG_LINKS})
    target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

# Most of the time for a compiled view goes into headers that all views include, so four views are compiled together.
function(tavu_join_views name)
    get_target_property(sources ${name} SOURCES)
    list(FILTER sources INCLUDE REGEX "/qmlcache/.*_qml\\.cpp$")
    set_source_files_properties(${sources} PROPERTIES HEADER_FILE_ONLY ON)
    set(number 0)
    while(sources)
        list(SUBLIST sources 0 4 four)
        list(REMOVE_ITEM sources ${four})
        list(TRANSFORM four REPLACE "^.*/(.*)$" "#include \".rcc/qmlcache/\\1\"\n")
        list(JOIN four "" content)
        math(EXPR number "${number} + 1")
        file(CONFIGURE OUTPUT compiled_views_${number}.cpp CONTENT "${content}" @ONLY)
        target_sources(${name} PRIVATE ${CMAKE_CURRENT_BINARY_DIR}/compiled_views_${number}.cpp)
    endwhile()
endfunction()

# A folder with views: one QML module, compiled ahead of time. URI is Tavu.<Name>.
# SINGLETONS names the QML files that are singletons.
function(tavu_qml_module name uri)
    cmake_parse_arguments(ARG "" "" "SOURCES;QML;SINGLETONS;IMPORTS;LINKS;RESOURCES" ${ARGN})
    set_source_files_properties(${ARG_SINGLETONS} PROPERTIES QT_QML_SINGLETON_TYPE TRUE)
    add_library(${name} STATIC)
    set_target_properties(${name} PROPERTIES AUTOMOC ON ${quick_moc})
    if(QMLCACHEGEN)
        set_target_properties(${name} PROPERTIES QT_QMLCACHEGEN_EXECUTABLE ${CMAKE_BINARY_DIR}/qmlcachegen)
    endif()
    if(TAVU_SANITIZE)
        set(interpreted NO_CACHEGEN) # compiling the views takes long, and no fault of ours can be in what is generated
    endif()
    qt_add_qml_module(${name}
        ${interpreted}
        URI ${uri}
        VERSION 1.0
        RESOURCE_PREFIX /qt/qml
        SOURCES ${ARG_SOURCES}
        QML_FILES ${ARG_QML} ${ARG_SINGLETONS}
        RESOURCES ${ARG_RESOURCES}
        IMPORTS ${ARG_IMPORTS}
        DEPENDENCIES QtQuick)
    tavu_join_views(${name})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src PRIVATE ${CMAKE_CURRENT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC Qt6::Quick ${ARG_LINKS})
    target_precompile_headers(${name} REUSE_FROM precompiled)

    # A program that shows these views links <name>_views. It brings the views of the linked folders, too.
    string(REPLACE "." "_" plugin ${uri}Plugin)
    file(CONFIGURE OUTPUT ${name}_views.cpp CONTENT
        "#include <QtQml/qqmlextensionplugin.h>\nQ_IMPORT_QML_PLUGIN(${plugin})\n")
    add_library(${name}_views_import OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${name}_views.cpp)
    target_link_libraries(${name}_views_import PRIVATE Qt6::Qml)
    add_library(${name}_views INTERFACE)
    target_sources(${name}_views INTERFACE $<TARGET_OBJECTS:${name}_views_import>)
    target_link_libraries(${name}_views INTERFACE ${name} ${name}plugin)
    foreach(link ${ARG_LINKS})
        if(TARGET ${link}_views)
            target_link_libraries(${name}_views INTERFACE ${link}_views)
        endif()
    endforeach()

    if(ARG_QML OR ARG_SINGLETONS)
        add_test(NAME lint_${name}
            COMMAND node ${PROJECT_SOURCE_DIR}/tools/lint-views.mjs $<TARGET_FILE:Qt6::qmllint>
                ${QT6_INSTALL_PREFIX}/${QT6_INSTALL_QML} ${QT_QML_OUTPUT_DIRECTORY} -- ${ARG_QML} ${ARG_SINGLETONS}
            WORKING_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR})
    endif()
endfunction()

# A test program of tests/<folder>: Qt Test, run by CTest without a screen. It draws with one thread, as many tests run at
# once. THROUGH names a program that starts it.
# Its test class has to be in <name>.cpp: moc reads only that file, which is much faster than AUTOMOC.
function(tavu_test name)
    cmake_parse_arguments(ARG "" "THROUGH" "SOURCES;LINKS" ${ARGN})
    set(moc ${CMAKE_CURRENT_BINARY_DIR}/${name}.moc)
    add_custom_command(OUTPUT ${moc} COMMAND Qt6::moc ${CMAKE_CURRENT_SOURCE_DIR}/${name}.cpp -o ${moc}
        DEPENDS ${name}.cpp VERBATIM)
    add_executable(${name} ${ARG_SOURCES} ${moc})
    target_include_directories(${name} PRIVATE ${CMAKE_CURRENT_BINARY_DIR})
    target_link_libraries(${name} PRIVATE Qt6::Test Qt6::Qml ${ARG_LINKS})
    target_precompile_headers(${name} REUSE_FROM precompiled)
    add_test(NAME ${name} COMMAND ${ARG_THROUGH} $<TARGET_FILE:${name}>)
    set_tests_properties(${name} PROPERTIES TIMEOUT 900 ENVIRONMENT "QT_QPA_PLATFORM=offscreen;LP_NUM_THREADS=1;LC_ALL=C.UTF-8;QTEST_FUNCTION_TIMEOUT=900000")
endfunction()

# A test with the real media engine, in a network of its own. Where tools/prepare.sh has brought a LiveKit server, the test
# runs a second time, with LiveKit in place of the stand-in service's own media server. Elsewhere with-network returns 77.
# OWN_SERVER: the test needs what only the stand-in has, such as simulated people, and doesn't run with LiveKit.
# SERIAL: no other test runs beside it, as sound comes too late when the processor is busy.
function(tavu_live_test name)
    cmake_parse_arguments(ARG "OWN_SERVER;SERIAL" "" "SOURCES;LINKS" ${ARGN})
    set(through ${PROJECT_SOURCE_DIR}/tests/media/with-network)
    tavu_test(${name} SOURCES ${ARG_SOURCES} LINKS ${ARG_LINKS} testsupport media THROUGH ${through})
    tavu_media_engine_stubs(${name})
    if(NOT ARG_OWN_SERVER)
        get_test_property(${name} ENVIRONMENT environment)
        add_test(NAME livekit_${name} COMMAND ${through} $<TARGET_FILE:${name}>)
        set_tests_properties(livekit_${name} PROPERTIES TIMEOUT 900 SKIP_RETURN_CODE 77
            ENVIRONMENT "${environment};TAVU_MEDIA_SERVER=${PROJECT_SOURCE_DIR}/build/livekit/server")
    endif()
    if(ARG_SERIAL)
        set_tests_properties(${name} PROPERTIES RUN_SERIAL ON)
        if(NOT ARG_OWN_SERVER)
            set_tests_properties(livekit_${name} PROPERTIES RUN_SERIAL ON)
        endif()
    endif()
endfunction()
