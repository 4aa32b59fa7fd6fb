# ombrin_embed(engine_graphics engine/graphics/shaders EmbeddedShaders engine/graphics/EmbeddedShaders.h)
#
# Puts the files of a folder, but for its *.md, into the program, as the list that the function of that header gives.
function(ombrin_embed target folder function header)
    file(GLOB files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*)
    list(FILTER files EXCLUDE REGEX "\\.md$")
    set(output ${CMAKE_CURRENT_BINARY_DIR}/${function}.cpp)
    add_custom_command(OUTPUT ${output}
        COMMAND ${CMAKE_COMMAND} -DOUTPUT=${output} -DFUNCTION=${function} -DHEADER=${header}
            "-DFILES=${files}" -P ${CMAKE_SOURCE_DIR}/cmake/WriteEmbedded.cmake
        DEPENDS ${files} ${CMAKE_SOURCE_DIR}/cmake/WriteEmbedded.cmake VERBATIM)
    target_sources(${target} PRIVATE ${output})
endfunction()
