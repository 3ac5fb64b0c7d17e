# A firm begins with what another program knows of it, as the help page tells it: parties, articles, unpaid invoices, balances
# and stock.
today 12/01/2026
begin in preset
make file clienti.csv: Codice,Ragione sociale,Partita IVA,Pagamento;C00001,"Rossi, Bar",IT01234567897,BB30;C,Hotel Gabbiano,,;C,Forno Neri,,;F00010,Torrefazione,,
make file articoli.csv: Codice,Descrizione,Unità di misura,IVA,Prezzo di vendita;00123,Caffè,KG,10,"€ 18,50"
make file partite.csv: Cliente/fornitore,Causale,Documento n.,Data documento,Pagamento,Imponibile,IVA;C00001,FV,88,15/11/2025,,100,22;F00010,FA,A/77,20/12/2025,,500,50
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.csv
press Importa
press Avvia
see importate: 4, Errori: 0, Warning: 0
keys Return
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 1, Errori: 0, Warning: 0
keys Return
pick Archivio: Partite
file ~/partite.csv
press Importa
press Avvia
see importate: 2, Errori: 0, Warning: 0
keys Return
close
choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed 15/12/2025
close
close

choose Contabilità > Prima nota
keys Ctrl+N
fill Data: 01/01/2026
fill Causale: APE
fill-cell 1 Conto dare: C00001
fill-cell 1 Conto avere: 90.01.001
fill-cell 1 Dare: 122
fill-cell 1 Avere: 122
fill-cell 2 Conto dare: 14.01.001
fill-cell 2 Conto avere: 90.01.001
fill-cell 2 Dare: 428
fill-cell 2 Avere: 428
fill-cell 3 Conto dare: 90.01.001
fill-cell 3 Conto avere: F00010
fill-cell 3 Dare: 550
fill-cell 3 Avere: 550
keys Ctrl+S
see Salvato
keys Escape
close

make file giacenze.csv: Articolo,Quantità,Valore unitario;00123,50,"11,20";00999,3,1
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.csv
press Importa
press Avvia
see importate: 1, Errori: 1
see Articoli con la loro giacenza iniziale: 1.
press Chiudi
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
row 1: 01/01/2026 Carico INIZ
keys Ctrl+N
field Data: 12/01/2026
keys Escape
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Clienti | 122,00
printed Stato patrimoniale | 550,00 | 550,00
close
close
choose Magazzino > Articoli
row 1: 00123 Caffè 50
close

# The customer pays what he owed: the item is found, and closes.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
type 12/01/2026
keys Return
type INC
keys Return
type C00001
keys Return
keys Ctrl+S
see Salvato
keys Escape
close
choose Archivi > Clienti e fornitori
open Rossi, Bar
press Contabilità
field Partite aperte:
