# cmake --install BUILD --prefix FOLDER makes a folder that runs from wherever it is copied to.
install(TARGETS tavu_app RUNTIME DESTINATION .)
install(DIRECTORY ${CMAKE_BINARY_DIR}/bin/data DESTINATION . USE_SOURCE_PERMISSIONS)

# On Linux Qt is the system's. On Windows it lies beside the program, with all other libraries. Qt's tool has to look
# at the application: the host knows nothing of Qt.
if(WIN32)
    install(FILES $<TARGET_RUNTIME_DLLS:app> DESTINATION .)
    install(DIRECTORY ${FFMPEG_HEADERS}/../bin/ DESTINATION . FILES_MATCHING PATTERN "av*.dll" PATTERN "sw*.dll")
    install(DIRECTORY ${CMARK_HEADERS}/../bin/ DESTINATION . FILES_MATCHING PATTERN "*cmark-gfm*.dll")
    # mingw's own libraries need this one, but nothing that can be asked names it.
    if(MINGW)
        execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libwinpthread-1.dll
            OUTPUT_VARIABLE winpthread OUTPUT_STRIP_TRAILING_WHITESPACE)
        if(EXISTS ${winpthread})
            install(FILES ${winpthread} DESTINATION .)
        endif()
    endif()
    install(CODE "file(WRITE \"\${CMAKE_INSTALL_PREFIX}/qt.conf\" \"[Paths]\\nPrefix = .\\n\")")
    if(CMAKE_CROSSCOMPILING)
        # Qt's tool runs on Windows only. A Qt that was built for this program has little that it doesn't use.
        install(DIRECTORY ${QT6_INSTALL_PREFIX}/${QT6_INSTALL_BINS}/ DESTINATION .
            FILES_MATCHING PATTERN "Qt6*.dll" PATTERN "Qt6Test.dll" EXCLUDE)
        install(DIRECTORY ${QT6_INSTALL_PREFIX}/${QT6_INSTALL_PLUGINS}/ DESTINATION plugins
            FILES_MATCHING PATTERN "*.dll")
        install(DIRECTORY ${QT6_INSTALL_PREFIX}/${QT6_INSTALL_QML}/ DESTINATION qml
            REGEX "/(Assets|objects-[^/]*|[^/]*\\.qmltypes)$" EXCLUDE)
    else()
        install(CODE "
            execute_process(COMMAND \"${QT6_INSTALL_PREFIX}/${QT6_INSTALL_BINS}/windeployqt\"
                --dir \"\${CMAKE_INSTALL_PREFIX}\" --plugindir \"\${CMAKE_INSTALL_PREFIX}/plugins\"
                --qmldir \"${PROJECT_SOURCE_DIR}/src\" \"\${CMAKE_INSTALL_PREFIX}/data/app.dll\"
                COMMAND_ERROR_IS_FATAL ANY)")
    endif()
    if(MINGW)
        # Half of the folder would be debugging symbols. The media engine has none.
        install(CODE "
            file(GLOB_RECURSE files \"\${CMAKE_INSTALL_PREFIX}/*.exe\" \"\${CMAKE_INSTALL_PREFIX}/*.dll\")
            list(FILTER files EXCLUDE REGEX \"/media-engine\")
            execute_process(COMMAND \"${CMAKE_STRIP}\" \${files} COMMAND_ERROR_IS_FATAL ANY)")
    endif()
endif()
