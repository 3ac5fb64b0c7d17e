# The new year is opened in December. Today's work goes on in the old one, and its goods leave there.
today 28/12/2026
begin in counter
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
see Comincia il 01/01/2027
picture year-opened-early
keys Return
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2026
press Annulla
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00002
keys Return
type MAC
keys Return
type 2
keys Return
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre

# Who goes to the new one all the same confirms no document of today there,
choose Archivi > Cambia esercizio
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
close

# types no journal entry there in vain,
choose Contabilità > Prima nota
keys Ctrl+N
keys Return
type APE
keys Return
see L'esercizio in cui lavori non è ancora cominciato
keys Return
keys Escape
press Abbandona
close
make file giacenze.csv: Articolo,Quantità,Valore unitario;MAC,2,80
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.csv
press Importa
see L'esercizio in cui lavori non è ancora cominciato
keys Return
press Chiudi

# and hears that goods which leave by a movement count in that year.
choose Ordini > Ordini clienti
open Aurora
keys F6 Return
see Scarico
keys Ctrl+S
see la merce conterà nel 2027
see passa prima a quello
picture goods-of-another-year
keys Return
not see Salvato
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

# The next morning belongs to the old year too.
quit
start again COUNTER
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2026
press Annulla
quit

# A program that runs on over New Year's Eve does the same as one that starts in January.
today 31/12/2026
start again COUNTER
choose Vendite > Documenti di vendita
seconds pass 86400
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2027
press Annulla
quit

# January begins in the new one. Who still works on the old one finds it again, until he changes over.
today 04/01/2027
start again COUNTER
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2027
press Annulla
choose Vendite > Documenti di vendita
open Gabbiano
press Modifica
see usa Archivi > Cambia esercizio
not see F4 apre l'elenco
picture document-of-other-year
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
quit
start again COUNTER
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2026
press Annulla
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
field Data: 31/12/2026
keys Escape
choose Archivi > Cambia esercizio
quit
start again COUNTER
choose Archivi > Azienda e magazzino…
field Dal: 01/01/2027
press Annulla
quit
