# Of two price lists only one can be made of the other.
steps list
    choose Vendite > Listini
    keys Ctrl+N
    fill Numero: #
begin in counter
do list: 1
pick Ricavati da: Prezzo di vendita
fill Variazione: -20
keys Ctrl+S Escape
choose Archivi > Chiudi tutte le finestre
do list: 2
pick Ricavati da: Un altro listino
fill Listino di riferimento: 1
fill Variazione: -10
keys Ctrl+S Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Listini
keys Home Return
press Modifica
pick Ricavati da: Un altro listino
fill Listino di riferimento: 2
see non può riferirsi a se stesso
