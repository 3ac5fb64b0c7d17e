# What a session couldn't copy, the next one does, though it changes nothing itself.
today 12/03/2026
begin in emilia
quit
start again EMILIA
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Forno Neri
press Salva
kill
start again EMILIA
quit
written EMILIA_*.sqzz: Forno Neri

# So does it for a session of an earlier version, which left a file of its own.
make file .local/share/norvo/.EMILIA.da-copiare: x
today 13/03/2026
start again EMILIA
quit
written EMILIA_5.sqzz: Forno Neri
