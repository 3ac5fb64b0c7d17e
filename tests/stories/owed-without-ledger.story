# The accountant keeps the books. The wizard says what that gives up; who chooses it all the same hears on a customer's card that his
# invoices aren't in the due list, before a total could pass for all he owes.
today 01/09/2026
start
press Avanti
fill Ragione sociale: Enoteca Piccola
press Avanti
keys Up
see nessuno scadenzario dice chi deve ancora pagare
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Bar Uno
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre

make file Partite.csv: Cliente,Causale,Documento n.,Data documento,Scadenza,Totale;C00001,FV,12,10/08/2026,30/09/2026,122
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/Partite.csv
press Importa
see Le fatture di vendita non passano in contabilità
press Importa lo stesso
press Avvia
see Schede importate: 1, Errori: 0
keys Return
close

# he has no invoice of ours yet: nothing is missing
choose Archivi > Clienti e fornitori
open Bar Uno
press Scadenzario
printed Totale generale | 122,00
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Articoli
keys Ctrl+N
fill Codice: VINO
fill Descrizione: Vino
fill Unità di misura: PZ
fill Prezzo: 500
keys Ctrl+S
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: VINO
fill-cell 1 Quantità: 1
keys F9
press Numera lo stesso
keys Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Bar Uno
press Scadenzario
see possono non dire tutto ciò che deve un cliente
keys Return
see Clienti e fornitori – Bar Uno
press Scadenzario
press Mostra lo stesso
printed Totale generale | 122,00
close
# once is enough
press Scadenzario
printed Totale generale | 122,00
