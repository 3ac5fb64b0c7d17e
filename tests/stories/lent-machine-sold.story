# Who buys the machine that he has on trial gets its serial number on the invoice, as its delivery note has it: nobody types it again. So does one that comes back.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps number
    press Lotti…
    type #
    keys Return
    fill-cell 1 Quantità: 1
    keys Ctrl+S
steps loan
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Causale: VIS
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
pick Gli articoli hanno: matricole
press Salva
press Attiva
do show: Magazzino > Articoli
keys Ctrl+N
fill Codice: INV
fill Descrizione: Saldatrice
fill Unità di misura: PZ
fill Prezzo: 1450
pick Gestione lotti: Sì
keys Ctrl+S
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 2
fill-cell 1 Valore unitario: 900
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
fill-cell 2 Lotto o matricola: S102
fill-cell 2 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvato
do loan
do number: s101
keys F9 Return Return Escape
see Confermato

# He buys another one: it isn't the machine on trial.
do sell
do number: s102
keys Ctrl+S
see Salvat

do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: RESC
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Nostra, che torna INV, nel deposito 05
keys Return
to-cell 1 Quantità
see lotto S101
keys Ctrl+S
see Salvato

do loan
do number: s101
keys F9 Return Return Escape
see Confermato
do sell
keys Ctrl+S
row 1: In prova da lui
keys Return
see Salvat
see lotto S101

# Its history says where it was, and a recall names the customer once for each paper.
do show: Magazzino > Lotti
open S101
press Scheda
picture of page lent-machine-history
printed Resta in giacenza, dep. 05
printed Totale | 1,00 | 1,00 | 0,00
do show: Magazzino > Stampe > Elenco dei lotti
pick Anche i lotti esauriti: Sì
pick Scrivi anche il file dei movimenti: Sì
press Stampa
press Avvia
keys Escape
written lines *lotti_*.txt: 8

# He orders the one that he tries: delivering that order, too, its number is known.
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
fill-cell 1 Valore unitario: 900
do number: s103
keys Ctrl+S
see Salvato
do loan
do number: s103
keys F9 Return Return Escape
see Confermato
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
do sell
keys Ctrl+S
row 1: In prova da lui, e ordinata INV
keys Return
see Salvat
to-cell 1 Quantità
see lotto S103
