# Notes belong to their card, also where cards are known by a number that was typed, and can be shown to everybody.
begin in counter
choose Vendite > Listini
keys Ctrl+N
fill Numero: 2
fill Descrizione: Dettaglio
keys Ctrl+S
see Salvato: Dettaglio
fill Numero: 1
fill Descrizione: Ingrosso
keys Ctrl+S
keys Escape
open Dettaglio
press Note
press Invia a tutti
see Non c'è ancora nessuna nota
keys Return
type Vale fino
keys Space Ctrl+Z
not see Vale fino
keys Ctrl+Z Ctrl+Backspace
not see Vale fino
keys Ctrl+Z
type alle feste
press Invia a tutti
see Nessun altro lavora in questo archivio
keys Return Ctrl+S Ctrl+S
press Note •
see Vale fino alle feste
# what is typed after something was taken back stands behind the note
type oppure no
keys Ctrl+Z Return
type Poi si vede
see Vale fino alle feste
keys Ctrl+Z
# letters that the program lacks lose their accents, or are refused in words
type per Łukasz Я
see per Lukasz
see Я non ammesso
picture letter-refused-in-note
type !
not see non ammesso
keys Ctrl+Z
keys Escape Escape
open Ingrosso
press Note
not see Vale fino alle feste
keys Escape
# a list's row is copied as from its card
keys Escape Ctrl+D
fill Numero: 3
keys Ctrl+S
see Salvato: Ingrosso

# a customer's price list is there, and says its name
keys Escape Escape
choose Archivi > Clienti e fornitori
open Bar Aurora
press Modifica
press Condizioni
fill Listino: 9
see Nessun listino “9”
fill Listino: de
field Listino: 2
fill Listino: 1
fill Listino: dettaglio
field Listino: 2
see Dettaglio
keys Ctrl+S
see Salvato

# a note goes to paper: its print opens in front
press Note
type Paga
# with the blank behind it
keys Space Shift+Home Ctrl+C End Ctrl+V
type alla consegna
press Stampa
press Avvia
printed Paga Paga alla consegna
press Pagina intera
see Ingrandisci
