kelvara_program(missions tools/missions DEPENDS mission_tables)
