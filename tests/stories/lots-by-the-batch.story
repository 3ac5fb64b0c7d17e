# Lots leave until their last day; what the batch delivers waits where they don't suffice.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 12
to-cell 1 Quantità
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 30/03/2026
keys Ctrl+S Ctrl+S
see Salvato

# On the day after its last it doesn't leave any more, whichever was typed first.
keys Ctrl+2
fill Data: 30/03/2026
fill Causale: VEN
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 2
press Lotti…
type a1
keys Return Ctrl+S
fill Data: 31/03/2026
keys Ctrl+S
see Il lotto è scaduto
see il lotto A1 è scaduto il 30/03/2026
fill Data: 30/03/2026
keys Ctrl+S
see Salvato: Scarico
keys Escape
close

choose Ordini > Ordini clienti
keys Ctrl+N
fill Data: 30/03/2026
fill Cliente: C00001
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 12
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
fill Data del documento: 30/03/2026
press Evadi
press Avvia
see Righe che aspettano i loro lotti: 1
keys Return
choose Archivi > Chiudi tutte le finestre

choose Vendite > Fatturazione differita e stampa in serie
pick Lavoro: Stampa in serie
fill Tipo da stampare: DT
press Stampa
see mancano dei lotti
keys Return
choose Archivi > Chiudi tutte le finestre

choose Vendite > Documenti di vendita
keys End Return
press Modifica
fill-cell 1 Quantità: 10
cell 1 Lotti: *

fill Data: 31/03/2026
keys F9
see il lotto A1 è scaduto il 30/03/2026
fill Data: 30/03/2026
keys F9 Return Return Escape
see Da fatturare
