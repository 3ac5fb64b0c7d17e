# The deposit on a crate is no sale: the agent earns nothing by it.
today 31/03/2026
begin in represented
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: CZ24
fill Descrizione: Cauzione cassa 24
fill Unità di misura: PZ
fill IVA: N1
fill Prezzo: 4,20
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00006
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: CZ24
fill-cell 2 Quantità: 10
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Stampe > Elenco delle provvigioni
press Stampa
press Avvia
printed Totale A1 | 302,00 | 4,30 | 13,00
