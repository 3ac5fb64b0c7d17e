# What can't be read isn't absent: no invoice, settlement or delivery note leaves out a damaged record in silence.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00001
keys Return
type MAC
keys Return
type 4
keys Return Ctrl+S
see Salvato
quit

# An order's row isn't left out because its article can't be read
damage in COUNTER: DBMG TAZ
start again COUNTER
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Da ordine n.: 1
press Continua
see danneggiato in questo punto
picture unreadable-order
kill

# Payment terms of two instalments aren't one that is due today
damage in COUNTER: TBPG RB3060
start again COUNTER
# the damage that was told is in the archive's log
see errori interni
press OK
choose Vendite > Documenti di vendita
open Bar Aurora
keys F9
see danneggiato in questo punto
picture unreadable-terms
kill

# A VAT rate isn't 0 %
damage in COUNTER: TBAI 22
start again COUNTER
see errori interni
press OK
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00002
keys Return
type MAC
keys Return
see danneggiato in questo punto
picture unreadable-rate
kill

# A register of invoices isn't one without any
today 31/03/2026
begin in booked
quit
damage in BOOKED: TBRV V1
start again BOOKED
choose Contabilità > Liquidazione IVA periodica
press Stampa
press Avvia
see danneggiato in questo punto
picture unreadable-register
kill
start again BOOKED
see errori interni
press OK
choose Contabilità > Stampe > IVA > Elenchi clienti e fornitori
fill Anno: 2026
press Esegui
press Avvia
see danneggiato in questo punto
kill

# A code whose card can't be read is neither unknown nor another one's
damage in COUNTER: TBAI 10
start again COUNTER
see errori interni
press OK
choose Manutenzione > Impostazioni dell'azienda
pick IVA sulle spese: un'aliquota fissa
fill Aliquota fissa: 10
see danneggiato in questo punto
kill
start again COUNTER
see errori interni
press OK
choose Contabilità > Codici fissi
pick Pagina: Fatturazione
press Modifica
fill Esclusa art. 15: 10
see danneggiato in questo punto
kill

# A warehouse is still there, with its stock, and so is the one behind it
second warehouse in COUNTER: Filiale
damage in COUNTER: TBMA 01
start again COUNTER
see errori interni
press OK
choose Magazzino > Articoli
press OK
open MAC
field Giacenza: 2
keys Escape Escape
choose Archivi > Azienda e magazzino…
field Magazzino: Scheda danneggiata
pick Magazzino: 02 Filiale
press OK
choose Magazzino > Articoli
open MAC
field Giacenza: 0
kill

# An agent hasn't 0 %
today 12/03/2026
begin in represented
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00006
keys Return
type-rows 1: MAC | 4
keys F9 Return Return Escape
see Confermato
quit
damage in REPRESENTED: DBAG A1
start again REPRESENTED
choose Vendite > Elaborazioni > Genera le provvigioni
pick Percentuale: Dell'agente del documento
press Genera
press Avvia
see danneggiato in questo punto
keys Return Escape Escape
choose Vendite > Provvigioni
not see Macinacaffè
kill

# A supplier's article isn't new because another one can't be read
today 20/03/2026
begin in emilia
make file articoli.txt: Codice|Descrizione|Unità di misura|IVA|Fornitore|Suo codice|Prezzo acquisto|Prezzo;A1|Asta|PZ|22|F00004|0RB1|58,55|117,10;B1|Borsa|PZ|22|F00004|0RB2|59,00|118,00;C1|Custodia|PZ|22|F00004|0RB3|1,00|3,00
make file listino.txt: Cod. art.|Descrizione|Prezzo;0RB1|Asta|60,00;0RB3|Custodia|2,00
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see importate: 3, Errori: 0
keys Return
quit
damage in EMILIA: DBMG B1
start again EMILIA
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/listino.txt
press Importa
pick Aggiungi gli articoli nuovi: Sì
press Continua
press Avvia
see danneggiato in questo punto
kill

# What came back may be on a load that can't be read: it isn't credited without a word
begin in shelves
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: RESC
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: -1
keys F9 Return Return Escape
see Da fatturare
quit
damage in SHELVES: DBMV 2
start again SHELVES
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
see danneggiato in questo punto
