kelvara_program(whereis tools/whereis DEPENDS ui_menu_search_text sky engine)
