kelvara_program(planets tools/ephemerides/planets DEPENDS engine foundation astronomy)
