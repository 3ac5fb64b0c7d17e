# The new year is opened in December. Today's goods still leave in the old one, and no draft in the new one keeps them.
today 28/12/2026
begin in counter
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00002
keys Return
type MAC
keys Return
type 2
keys Return
keys F9
see L'esercizio in cui lavori non è ancora cominciato
not see Il documento è salvato
keys Return
keys Escape
press Abbandona
choose Archivi > Cambia esercizio

# The next morning belongs to the old year too.
quit
start again COUNTER
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2026
press Annulla
quit

# January begins in the new one. Who still works on the old one finds it again, until he changes over.
today 04/01/2027
start again COUNTER
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2027
press Annulla
choose Archivi > Cambia esercizio
quit
start again COUNTER
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2026
press Annulla
choose Archivi > Cambia esercizio
quit
start again COUNTER
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2027
press Annulla
quit
