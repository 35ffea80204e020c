# Writes RecordFields.h: RecordFields<Record>::Visit(record, visit) calls visit("its name", field) for each field of a
# record. The fields are read from the headers, so that none is missing. PeopleFields.h has the library's own records,
# for tests.

set(includes_folder ${PROJECT_SOURCE_DIR}/include)
set(library_folder ${PROJECT_SOURCE_DIR}/callconflogic)
file(GLOB headers CONFIGURE_DEPENDS
    ${includes_folder}/qvo/capi/*.h ${includes_folder}/qvo/sdk/*.h ${includes_folder}/qvo/private_records.h
    ${PROJECT_SOURCE_DIR}/platform/include/oko_confctrl/*_records.h
    ${PROJECT_SOURCE_DIR}/platform/include/oko_confctrl/*_payloads.h)
list(APPEND headers ${library_folder}/util/MediaRecords.h)
set(people_headers ${library_folder}/people/SignatureInfo.h ${library_folder}/people/ConfInfoRecord.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${headers} ${people_headers})

function(write_record_fields name includes) # headers...
    set(records "")
    foreach(header IN LISTS ARGN)
        string(REGEX REPLACE ".*/(include|callconflogic)/" "" included ${header})
        string(APPEND includes "#include \"${included}\"\n")
        file(READ ${header} text)
        string(REGEX REPLACE "(struct [A-Za-z0-9_]+ : [A-Za-z0-9_]+ ){}" "\\1{ }" text "${text}")
        # Comments, array sizes, initial values and functions are removed. After that, a record is a list of fields.
        string(REGEX REPLACE "//[^\n]*|/\\*([^*]|\\*+[^*/])*\\*+/|\\[[^]]*\\]|{}" "" text "${text}")
        string(REGEX REPLACE "[ \n]+" " " text "${text}")
        string(REGEX REPLACE " = [^;(]*" "" text "${text}")
        string(REGEX REPLACE "[^;{}]*\\([^;{}]*\\)[^;{}]*(;|{[^{}]*})" "" text "${text}")
        string(REPLACE ";" "," text "${text}")
        string(REGEX MATCHALL "struct [A-Za-z0-9_]+( : [A-Za-z0-9_]+)? {[^{}]*}" found "${text}")
        foreach(record IN LISTS found)
            string(REGEX MATCH "struct ([A-Za-z0-9_]+)( : ([A-Za-z0-9_]+))? {(.*)}" record "${record}")
            set(type ${CMAKE_MATCH_1})
            set(visits "")
            if(CMAKE_MATCH_3)
                set(visits "        RecordFields<${CMAKE_MATCH_3}>::Visit(record, visit);\n")
            endif()
            string(REGEX MATCHALL "[A-Za-z0-9_]+ ?," fields "${CMAKE_MATCH_4}")
            foreach(field IN LISTS fields)
                string(REGEX REPLACE " ?," "" field "${field}")
                string(APPEND visits "        visit(\"${field}\", record.${field});\n")
            endforeach()
            string(APPEND records "template <>
struct RecordFields<${type}> {
    static void Visit(auto& record, auto&& visit) {\n${visits}    }\n};\n")
        endforeach()
    endforeach()
    file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/generated/${name} @ONLY CONTENT "#pragma once

@includes@
namespace fields {

using namespace QVOSDK;

template <class Record>
struct RecordFields;

@records@
}  // namespace fields

using fields::RecordFields;
")
endfunction()

write_record_fields(RecordFields.h "" ${headers})
write_record_fields(PeopleFields.h "#include \"RecordFields.h\"\n" ${people_headers})
