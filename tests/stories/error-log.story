# An archive that has met no internal error says so.
begin in emilia
choose Manutenzione > Stampe > Errori interni
press OK
see Il registro degli errori interni è vuoto
press OK
