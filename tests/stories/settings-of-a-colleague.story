# Who is at work goes on by the settings and fixed codes that a colleague has just changed.
today 31/03/2026
begin in reordering
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
press Condizioni
pick Addebito spese: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita

at server
choose Manutenzione > Impostazioni dell'azienda
press Articoli
pick Il prezzo di vendita nasce: dal ricarico sul costo
keys Ctrl+6
fill Delle quantità: 3
fill Dei prezzi in euro: 4
press Salva
close
choose Contabilità > Codici fissi
press Modifica
pick Pagina: Effetti
fill Ricevute bancarie: 3
keys Ctrl+S

at anna
seconds pass 5
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1,125
fill-cell 1 Prezzo: 22,1234
cell 1 Quantità: 1,125
cell 1 Prezzo: 22,1234
press Spese e acconti
field Incasso: 6,00
keys Escape
press Abbandona
choose Magazzino > Articoli
open CAF
press Modifica
press Acquisto
fill Ricarico: 20
press Articolo
field Prezzo: 14,4000
