# Goods go back to a supplier with a delivery note in the firm's own numbering: he credits them, and no customer pays for them.
today 31/03/2026
steps all closed
    choose Archivi > Chiudi tutte le finestre
steps nothing to invoice
    do all closed
    choose Vendite > Fatturazione differita e stampa in serie
    fill Data delle fatture: 31/03/2026
    press Stampa
    see Non c'è nessun documento di trasporto da fatturare
    keys Return
    do all closed
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 03/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 30
fill-cell 1 Valore unitario: 12
to-cell 1 Quantità
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 20/03/2026
keys Ctrl+S Ctrl+S
see Salvato: Carico 1

# A supplier brings the type with him, as long as nobody has chosen another one.
do all closed
choose Vendite > Documenti di vendita
keys Ctrl+N
field Tipo: FT
fill Cliente: Ingros
row 1: F00004 Ingrosso Padano
keys Return
field Tipo: DT
field Causale: RESF
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 20
cell 1 Prezzo: 12,00

# A slip of the hand: a customer buys them, at his price.
fill Cliente: C00001
keys Return
field Tipo: FT
field Causale: VEN
cell 1 Prezzo: 18,00
fill Tipo: FT
fill Cliente: F00004
see A un fornitore va solo un documento di trasporto
type C00001
keys Tab
fill Tipo: DT
fill Cliente: F00004
keys Return
field Causale: RESF
cell 1 Prezzo: 12,00
fill Causale: VEN
see A un fornitore la merce va per un reso
type RESF
keys Tab
fill Tipo: FT
see A un fornitore va solo un documento di trasporto
type DT
keys Tab

# They may have expired: that is why they go back.
to-cell 1 Quantità
keys F3
type a1
keys Return Ctrl+S
press Destinazione e trasporto
fill Colli: 3
fill Peso: 12
keys F9 Return Return
printed FORNITORE | PARTITA IVA
printed F00004 | 09418630365 | Reso
printed 3 | 12
picture of page note-to-supplier
keys Escape
see DdT 1 · Ingrosso Padano
not see Da fatturare

# Copied for a customer, who is typed by name, it sells them to him at his price.
keys Ctrl+D
fill Cliente: Bar
keys Return
keys Return
field Causale: VEN
cell 1 Prezzo: 18,00
keys Escape
press Abbandona
keys Ctrl+N
field Tipo: FT
keys Escape
do nothing to invoice
choose Magazzino > Lotti
row 1: CAF A1 10
do all closed
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Stampa: Giacenze valorizzate
fill Giacenze al: 31/03/2026
press Stampa
press Avvia
printed Totale | 120,00 | 120,00
keys Escape
do all closed

# To be repaired: they stay ours. What was a gift to a customer, and would have been invoiced, isn't any more.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill Causale: OMAG
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
press Cliente
pick Da fatturare: Sì
press Righe
fill Cliente: F00004
keys Return
field Causale: OMAG
keys Ctrl+S
see Salvato
keys F9 Return Return Escape
do nothing to invoice
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: F00004
fill Causale: RIP
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
cell 1 Prezzo:
keys F9 Return Return Escape
see DdT 3 · Ingrosso Padano

# The list of documents takes it out, and brings it back.
do all closed
choose Manutenzione > Esporta…
pick Archivio: Documenti di vendita
file ~/documenti.txt
press Esporta
press Avvia
see Schede esportate
keys Return
do all closed
choose Vendite > Documenti di vendita
open 3
press Chiudi
press Elimina
press Elimina
rows 2
do all closed
choose Manutenzione > Importa…
pick Archivio: Documenti di vendita
file ~/documenti.txt
press Importa
press Avvia
press Rimettile in archivio
see Schede importate: 1, Errori: 0
keys Return
do all closed

# They come back from him.
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 31/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys Ctrl+S
see Nostra, che torna
see TAZ, nel deposito 04
