function(AddFolders)
    foreach(folder ${ARGN})
        add_subdirectory(${folder})
    endforeach()
endfunction()

# A precompiled header for many targets: what nearly every file takes from outside, and the given headers.
function(AddPrecompiled name)
    file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
    add_library(${name} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${name}.cpp)
    target_precompile_headers(${name} PRIVATE <algorithm> <array> <chrono> <cmath> <cstdint> <deque> <filesystem>
        <functional> <map> <memory> <mutex> <optional> <ranges> <set> <source_location> <span> <string> <string_view>
        <unordered_map> <utility> <variant> <vector> ${ARGN})
endfunction()

# The name of this folder's target: its path from the root, "runtime/config" as "runtime-config".
function(TargetName result)
    file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
    string(REPLACE "/" "-" path ${path})
    set(${result} ${path} PARENT_SCOPE)
endfunction()

# Makes this folder, with the folders below it, one static library that uses the given ones.
function(AddLibrary)
    TargetName(name)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    if(NOT sources)
        add_library(${name} INTERFACE)
        target_include_directories(${name} INTERFACE ${CMAKE_SOURCE_DIR})
        target_link_libraries(${name} INTERFACE ${ARGN})
        return()
    endif()
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARGN})
    target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

# Makes this folder a program.
function(AddProgram name)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    add_executable(${name} ${sources})
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(${name} PRIVATE ${ARGN})
    target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

# Makes this folder below tests/ one test program, labelled with the folder's name. With OWN_SCREEN each of its tests
# has a screen, and so the focus, to itself.
function(AddTests)
    cmake_parse_arguments(PARSE_ARGV 0 tests OWN_SCREEN "" "")
    TargetName(name)
    file(RELATIVE_PATH label ${CMAKE_SOURCE_DIR}/tests ${CMAKE_CURRENT_SOURCE_DIR})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    if(NOT sources)
        return()
    endif()
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE ${tests_UNPARSED_ARGUMENTS} tests-support GTest::gtest_main)
    if(tests_OWN_SCREEN)
        set_target_properties(${name} PROPERTIES CROSSCOMPILING_EMULATOR ${CMAKE_SOURCE_DIR}/tests/own-screen)
    endif()
    target_precompile_headers(${name} REUSE_FROM precompiled-tests)
    gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 PROPERTIES LABELS ${label} TIMEOUT 600)
endfunction()

# An installed library, its headers as system headers.
function(FindInstalled name)
    pkg_check_modules(${name} REQUIRED IMPORTED_TARGET GLOBAL ${ARGN})
endfunction()
