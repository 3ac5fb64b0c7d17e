# A machine that was sold on a fiscal receipt is invoiced without its serial number being asked for again: it has left.
today 31/03/2026
begin in receipts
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
fill-cell 1 Quantità: 1
fill-cell 1 Valore unitario: 900
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: RF
fill Cliente: C00002
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: FT
keys Ctrl+S
row 1: Della ricevuta 1
keys Return
see Salvato
keys F9 Return Return Escape
see Fattura 1
