# What closes an order is asked once, also where the save is refused for the lots of other goods: two rolls that were a little shorter, and work for less than was agreed.
today 05/10/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps order for
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: #
begin in stockroom
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: TEN
fill Descrizione: Tenda di lino
fill Unità di misura: MT
fill Seconda unità: RT
fill Che contiene: 50
fill Prezzo: 18
keys Ctrl+S
see Salvat
keys Ctrl+N
fill Codice: POSA
fill Descrizione: Posa in opera
fill Unità di misura: NR
pick A magazzino: No
keys Ctrl+S
see Salvat
keys Ctrl+N
fill Codice: LIE
fill Descrizione: Lievito
fill Unità di misura: PZ
fill Prezzo: 5
pick Gestione lotti: Sì
keys Ctrl+S
see Salvat
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: LIE
fill-cell 1 Quantità: 5
press Lotti…
type b1
keys Return
fill-cell 1 Scadenza: 20/12/2027
keys Ctrl+S
keys Ctrl+S
see Salvat
do order for: C00002
fill-cell 1 Articolo: TEN
fill-cell 1 Quantità: 2
fill-cell 1 U.m.: RT
fill-cell 1 Prezzo: 800
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TEN
fill-cell 1 U.m.: MT
fill-cell 1 Quantità: 97,4
fill-cell 2 Articolo: LIE
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: Ordinata
keys Return
see Con questi 97,4 MT è tutto
press È tutto
see I lotti non corrispondono alla quantità
keys Return
to-cell 2 Quantità
keys Shift+F3
keys Ctrl+S
see Salvat
do show: Ordini > Ordini clienti
see Evaso
not see Evaso in parte

# Two that come from a supplier
do show: Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00005
fill-cell 1 Articolo: TEN
fill-cell 1 Quantità: 2
fill-cell 1 U.m.: RT
fill-cell 1 Prezzo: 400
keys F9 Return Escape
see Confermato
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: TEN
fill-cell 1 Quantità: 97,4
fill-cell 2 Articolo: LIE
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: Ordinata
keys Return
see Con questi 97,4 MT è tutto
press È tutto
see I lotti non corrispondono alla quantità
keys Return
fill-cell 2 Quantità: 0
keys Ctrl+S
press Continua
see Salvat

# Work, in part
do order for: C00001
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 1000
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 400
fill-cell 2 Articolo: LIE
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: Ordinata
keys Return
press È una parte
see I lotti non corrispondono alla quantità
keys Return
to-cell 2 Quantità
keys Shift+F3
keys Ctrl+S
see Salvat
cell 1 Importo: 400,00
do show: Ordini > Ordini clienti
see Evaso in parte
