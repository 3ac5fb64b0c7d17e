# A colleague's server is stopped over the new year: she hears why she can't go on with what she has on her screen.
today 31/12/2026
begin in emilia
open the network
at anna
start --client
press È la stessa
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Località: Parma
at server
kill
start again EMILIA
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
at anna
press Salva
see La scheda non è stata salvata
press OK
seconds pass 10
see è cambiato l'esercizio
picture away-at-year-end
press OK
field Località: Parma
seconds pass 10
not see è cambiato l'esercizio
keys Escape
press Abbandona
choose Archivi > Chiudi archivio

# The same for a year that is closed while she still works in it
choose Archivi > Apri archivio…
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Località: Parma
at server
kill
start again EMILIA
choose Archivi > Cambia esercizio
choose Manutenzione > Chiudi l'esercizio precedente…
press Procedi
press Chiudi adesso
press Avvia
see L'esercizio precedente è chiuso
keys Return
at anna
press Salva
press OK
seconds pass 10
see è cambiato l'esercizio
press OK
keys Escape
press Abbandona
quit
