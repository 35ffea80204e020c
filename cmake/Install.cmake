# Two components. "library" is what an application needs: headers, libraries, a CMake package, a pkg-config file and
# documentation. "simulation" is for trying it without a service: the headers of the simulated world, and the example
# as source.

include(CMakePackageConfigHelpers)

install(TARGETS qvo_conf qvo_platform EXPORT qvo_conf-targets LIBRARY DESTINATION ${CMAKE_INSTALL_LIBDIR})
install(DIRECTORY include/qvo DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})
install(FILES README.md DESTINATION ${CMAKE_INSTALL_DOCDIR})
install(FILES docs/applications.md DESTINATION ${CMAKE_INSTALL_DOCDIR}/docs)  # where README.md looks for it

set(package_dir ${CMAKE_INSTALL_LIBDIR}/cmake/qvo_conf)
install(EXPORT qvo_conf-targets FILE qvo_conf-targets.cmake NAMESPACE qvo:: DESTINATION ${package_dir})
configure_package_config_file(cmake/qvo_conf-config.cmake.in qvo_conf-config.cmake
    INSTALL_DESTINATION ${package_dir})
write_basic_package_version_file(qvo_conf-config-version.cmake COMPATIBILITY SameMajorVersion)
install(FILES
    ${PROJECT_BINARY_DIR}/qvo_conf-config.cmake ${PROJECT_BINARY_DIR}/qvo_conf-config-version.cmake
    DESTINATION ${package_dir})

file(RELATIVE_PATH pc_to_prefix /${CMAKE_INSTALL_LIBDIR}/pkgconfig /)
foreach(package qvo_conf qvo_simulation)
    configure_file(cmake/${package}.pc.in ${package}.pc @ONLY)
endforeach()
install(FILES ${PROJECT_BINARY_DIR}/qvo_conf.pc DESTINATION ${CMAKE_INSTALL_LIBDIR}/pkgconfig)
install(FILES ${PROJECT_BINARY_DIR}/qvo_simulation.pc DESTINATION ${CMAKE_INSTALL_LIBDIR}/pkgconfig COMPONENT simulation)

set(simulation_headers ${CMAKE_INSTALL_INCLUDEDIR}/qvo_simulation)
install(DIRECTORY platform/include/sim platform/include/oko_confctrl
    DESTINATION ${simulation_headers} COMPONENT simulation)
install(FILES platform/include/oko_commonlib/log_stream.h platform/include/oko_commonlib/person_ids.h
    DESTINATION ${simulation_headers}/oko_commonlib COMPONENT simulation)
install(DIRECTORY examples DESTINATION ${CMAKE_INSTALL_DATADIR}/qvo_conf COMPONENT simulation)
install(TARGETS qvo_simulation EXPORT qvo_conf-simulation-targets)
install(EXPORT qvo_conf-simulation-targets FILE qvo_conf-simulation-targets.cmake NAMESPACE qvo::
    DESTINATION ${package_dir} COMPONENT simulation)
