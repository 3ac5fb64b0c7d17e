# One key gives all rows their lots, first what expires first, and the batch does it by itself.
steps shut
    choose Archivi > Chiudi tutte le finestre
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Data: 05/03/2026
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 30
grey Assegna lotti
press Lotti…
fill-cell 1 Lotto o matricola: LATE
fill-cell 1 Quantità: 15
fill-cell 1 Scadenza: 31/12/2026
fill-cell 2 Lotto o matricola: SOON
fill-cell 2 Quantità: 7
fill-cell 2 Scadenza: 30/04/2026
fill-cell 3 Lotto o matricola: GONE
fill-cell 3 Quantità: 8
fill-cell 3 Scadenza: 30/03/2026
keys Ctrl+S Ctrl+S
see Salvato
do shut

# A row that has its lot keeps it; the other ones share what is left.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 4
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: 2
press Lotti…
type soon
keys Return Ctrl+S
fill-cell 3 Articolo: CAF
fill-cell 3 Quantità: 6
keys Shift+F3
see Righe con i loro lotti: 3.
cell 1 Lotti: *
cell 2 Lotti: *
cell 3 Lotti: *
to-cell 1 Quantità
see lotto SOON
to-cell 3 Quantità
see lotti SOON, LATE
picture lots-by-expiry

# Fewer are wanted after all, then more than there are: their lots follow.
fill-cell 3 Quantità: 1
cell 3 Lotti: *
to-cell 3 Quantità
see lotto SOON
fill-cell 3 Quantità: 20
see lotti da correggere
keys Shift+F3
see Righe con i loro lotti: 2. Righe per cui non bastano: 1.
fill-cell 3 Quantità: 1
cell 3 Lotti: *
keys Ctrl+S
see Salvato
do shut
choose Magazzino > Lotti
see SOON 30/04/2026 0
see LATE 31/12/2026 15
see GONE 30/03/2026 8
do shut

# The one that comes back isn't given to him again; beside it he gets what is fresh.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: -1
press Lotti…
type soon
keys Return Ctrl+S
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: 1
press Assegna lotti
see Righe con i loro lotti: 1.
to-cell 2 Quantità
see lotto LATE
keys Ctrl+S
see Salvato
do shut

# An order leaves by the batch with its lots. What is more than there is waits.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: 20
keys F9 Return Escape
see Confermato
do shut
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
press Evadi
press Avvia
see Righe con i lotti che scadono per primi: 1.
see Righe che aspettano i loro lotti: 1.
keys Return
do shut
choose Vendite > Documenti di vendita
keys End Return
press Modifica
to-cell 1 Quantità
see lotti SOON, LATE
fill-cell 2 Quantità: 5
press Assegna lotti
see Righe con i loro lotti: 2.
keys Ctrl+S
see Salvato
do shut
choose Magazzino > Lotti
see SOON 30/04/2026 0
see LATE 31/12/2026 7
see GONE 30/03/2026 8
do shut

# An unload that isn't a sale has them, too.
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Data: 31/03/2026
fill Causale: VEN
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 2
picture unload-lots
keys Shift+F3
see Righe con i loro lotti: 1.
see lotto LATE
keys Ctrl+S
see Salvato
do shut

# What leaves on trial stays ours, and gets none. The rest of the first order still waits.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 1
press Evasione
fill Causale: VIS
keys F9 Return Escape
see Confermato
do shut
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
press Evadi
press Avvia
see Righe che aspettano i loro lotti: 1.
not see Righe con i lotti
