# A credit note that is copied from an invoice proposes the serial numbers that were sold, less those that have come back.
today 31/03/2026
steps issue
    keys F9 Return Return Escape
    see Confermato
steps copy
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open #
    keys Ctrl+D
    fill Tipo: NC
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: INV
fill Descrizione: Saldatrice
fill Unità di misura: PZ
fill Prezzo: 1450
pick Gestione lotti: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 3
fill-cell 1 Valore unitario: 900
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
fill-cell 2 Lotto o matricola: S102
fill-cell 2 Quantità: 1
fill-cell 3 Lotto o matricola: S103
fill-cell 3 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 2
press Lotti…
type s102
keys Return
fill-cell 1 Quantità: 1
fill-cell 2 Lotto o matricola: S103
fill-cell 2 Quantità: 1
keys Ctrl+S
do issue

do copy: FT 1
to-cell 1 Quantità
see lotti S102, S103
picture serials-credited
# As a sale, or for another customer, it has none of them.
fill Tipo: FT
to-cell 1 Quantità
see lotti da indicare
fill Tipo: NC
fill Cliente: C00001
to-cell 1 Quantità
see lotti da indicare
fill Cliente: C00002
# One of them comes back: the person says which.
fill-cell 1 Quantità: 1
to-cell 1 Quantità
see lotti da correggere
press Lotti…
keys Ctrl+E
keys Ctrl+S
see lotto S103
do issue
do copy: FT 1
cell 1 Quantità: 1
see lotto S102
do issue

# Delivered by a note, they are those of the note.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
press OK
do copy: FT 2
to-cell 2 Quantità
see lotto S101
do issue

# The customer's own machine went home with a note of the same month: it isn't the one that comes back.
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open C00002
press Modifica
press Condizioni
pick Raggruppa DdT: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
press Lotti…
type s900
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvat
steps note
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Causale: #
steps with
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
    press Lotti…
    type #
    keys Return
    fill-cell 1 Quantità: 1
    keys Ctrl+S
do note: TERU
do with: s900
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Riparazione
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 60
fill-cell 2 IVA: 22
keys F9 Return Return Escape
see Da fatturare
do note: VEN
do with: s101
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
press OK
do copy: FT 3
to-cell 4 Quantità
see lotto S101
close
press Abbandona

# One machine was exchanged for another: credited, both go back.
do note: VEN
fill Tipo: FT
do with: s102
fill-cell 2 Articolo: INV
fill-cell 2 Quantità: -1
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
keys Ctrl+S
do issue
do copy: FT 4
to-cell 1 Quantità
see lotto S102
to-cell 2 Quantità
see lotto S101
