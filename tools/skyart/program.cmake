kelvara_program(skyart tools/skyart DEPENDS maps sky engine)
