kelvara_program(calendar tools/calendar DEPENDS calendar_events)
