kelvara_program(make_meshes tools/meshes DEPENDS engine)
