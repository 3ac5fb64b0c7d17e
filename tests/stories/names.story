# Who knows no codes writes names: in documents, in their rows, in the search and in the lists.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
see Scrivi il codice o il nome
type rossi
keys Return
see Nessun cliente “rossi”
type C000
keys Return
see Scegli – Clienti e fornitori
rows 3
picture lookup
keys Down Return
caret 1 Articolo
field Cliente: C00002
fill Cliente: valfonda
field Cliente: C00003
to-cell 1 Articolo
type zucchero
keys Return
type 10
keys Return
cell 1 Articolo: ZUC
type lampada
keys Return
see Nessun articolo “lampada”
seconds pass 1
type #trasporto urgente
keys Return
see Nessun articolo “#trasporto urgente”
seconds pass 1
type tazz
keys Return
type 2
keys Return
cell 2 Articolo: TAZ

# the saved document stays, says so, and offers the next step
keys Ctrl+S
see Usa una causale con scissione dei pagamenti
press Salva così
see Salvato
see Conferma e stampa
picture document-saved
keys F9
press Avvia
see Fattura 1 a Comune di Valfonda: confermi?
picture document-asks
press Non ora
see Da confermare
keys F9 Return Return Escape
see Confermato
press Modifica
see nota di credito
keys Escape Escape

# what was said of a saved card isn't said of the next one
keys Ctrl+N
fill Cliente: C00002
to-cell 1 Articolo
type TAZ
keys Return
type 1
keys Return Ctrl+S
see Salvato
keys Ctrl+N
not see Salvato
keys Escape
see Hotel Gabbiano
keys Escape

# the newest is chosen; a title sorts, and turns the order; a key can be chosen again
click Totale
field Ordina per: Totale
pick Ordina per: Numero interno
field Ordina per: Numero interno
keys Ctrl+F
type 31/03/2026
pick Cerca in: Data
field Testo: 31/03/2026
keys Escape
keys Ctrl+F
type valfonda
keys Return
field Cliente: C00003
close
type comune
keys Return
field Cliente: C00003
quit
