kelvara_program(gallery tools/gallery DEPENDS gallery_pictures)
add_dependencies(gallery skypicture kelvara2)  # It starts them.
