# What an application needs: headers, libraries, a CMake package and a pkg-config file.

include(CMakePackageConfigHelpers)

install(TARGETS qvo_conf qvo_platform EXPORT qvo_conf-targets LIBRARY DESTINATION ${CMAKE_INSTALL_LIBDIR})
install(DIRECTORY include/qvo DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})

set(package_dir ${CMAKE_INSTALL_LIBDIR}/cmake/qvo_conf)
install(EXPORT qvo_conf-targets FILE qvo_conf-targets.cmake NAMESPACE qvo:: DESTINATION ${package_dir})
configure_package_config_file(cmake/qvo_conf-config.cmake.in qvo_conf-config.cmake
    INSTALL_DESTINATION ${package_dir})
write_basic_package_version_file(qvo_conf-config-version.cmake COMPATIBILITY SameMajorVersion)
install(FILES
    ${PROJECT_BINARY_DIR}/qvo_conf-config.cmake ${PROJECT_BINARY_DIR}/qvo_conf-config-version.cmake
    DESTINATION ${package_dir})

file(RELATIVE_PATH pc_to_prefix /${CMAKE_INSTALL_LIBDIR}/pkgconfig /)
configure_file(cmake/qvo_conf.pc.in qvo_conf.pc @ONLY)
install(FILES ${PROJECT_BINARY_DIR}/qvo_conf.pc DESTINATION ${CMAKE_INSTALL_LIBDIR}/pkgconfig)
