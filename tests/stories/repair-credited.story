# The invoice of a repair is credited: the customer's machine, long at home, isn't loaded. Nor is what hadn't left.
today 31/03/2026
steps doc
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
steps repair
    do doc: DT
    fill Cliente: C00002
    fill Causale: TERU
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 2 Articolo: POSA
    fill-cell 2 Quantità: 2
    to-cell 2 Quantità
    keys F8
    fill Conto: 40.01.001
    keys Return
steps invoices
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Fatturazione differita e stampa in serie
    press Stampa
    press Avvia
    press Crea le fatture
    see Fatture create: 1
    press OK
steps copy
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open #
    keys Ctrl+D
steps leave
    close
    press Abbandona
steps credit
    do copy: FT #
    fill Tipo: NC
steps stock
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open MAC
    field Giacenza: #
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato
do repair
keys F9 Return Return Escape
see Da fatturare
do invoices
do credit: 1
see la nota di credito non carica niente
field Causale:
picture repair-credited
keys F9
see Manca il prezzo
press Continua
keys Return Return Escape
see Confermato
do stock: 6

# The invoice or its credit note written again unloads nothing either.
do copy: FT
see La merce del cliente è tornata con il DdT
field Causale:
do leave
do copy: NC
fill Tipo: FT
see La merce del cliente è tornata con il DdT
field Causale:
field Totale: 83,20
do leave

# With what he has bought it stands on one invoice: only that comes back.
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open C00002
press Modifica
press Condizioni
pick Raggruppa DdT: Sì
keys Ctrl+S
do repair
press Cliente
field Raggruppa DdT: Sì
press Righe
keys F9 Return Return Escape
do doc: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9
open Altra merce
keys Return Return Escape
see Da fatturare
do stock: 5
do invoices
do credit: 2
see La merce del cliente, tornata dopo la riparazione, non è nella copia
field Causale: RESC
picture repair-and-sale-credited
keys F9 Return Return Escape
see Confermato
do stock: 6
do copy: FT 2
field Causale: VEN
field Totale: 315,00
do leave

# An invoice that waits for its goods has unloaded none.
do doc: FT
fill Cliente: C00001
fill Causale:
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do credit: 3
field Causale:
fill Tipo: FT
field Causale: VEN
fill Tipo: NC
keys F9 Return Return Escape
see Confermato
do stock: 6

# What the repair was charged on the machine's own row is credited with what was sold, once.
do doc: DT
fill Cliente: C00002
fill Causale: TERU
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 50
keys F9 Return Return Escape
see Da fatturare
do doc: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
do stock: 5
do invoices
do credit: 4
cell 2 Articolo: #
cell 2 Descrizione: Macinacaffè
cell 4 Articolo: MAC
field Totale: 292,80
picture repair-on-its-row-credited
to-cell 2 Articolo
keys Ctrl+E
keys F9 Return Return Escape
see Confermato
do stock: 6
do credit: 4
field Totale: 61,00
keys F9 Return Return Escape
see Confermato
do credit: 4
field Totale:
