# From the first window to the first customer without a mouse, and without looking for a button
today 12/03/2026
start
keys Return
# From field to field, and on from the last one
type Emilia Forniture
keys Return
type Via Roma 8
keys Return Return Return Return Return Return Return Return Return Return
keys Return Return
type PROVA
keys Return
keys Return Return
keys Return
see La Configurazione Guidata è terminata
keys Return
# Archivi > Clienti e fornitori
keys Alt+A C
see Clienti e fornitori
keys Ctrl+N
focus Codice
keys Tab
focus Ragione sociale
type Ferramenta Bianchi
keys Ctrl+S
field Codice: C00002
keys Escape
row 1: C00001 Ferramenta Bianchi
