# The copy of an earlier invoice is a sale of today: its agent earns 6 % since, its goods have another account and category, and its
# customer another zone.
# What was typed there stays, and a credit note takes back what had been earned.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps copy the invoice as
    do show: Vendite > Documenti di vendita
    open FT 1
    keys Ctrl+D
    fill Tipo: #
    keys Ctrl+S
    see Salvato
steps row
    to-cell # Quantità
    press Dettagli…
begin in represented
choose Magazzino > Categorie merceologiche
keys Ctrl+N
fill Codice: MA
fill Descrizione: Macchine
keys Ctrl+S Ctrl+N Ctrl+2
fill Codice: MA01
fill Descrizione: Macinacaffè
keys Ctrl+S
see Salvato MA01
do show: Vendite > Zone
keys Ctrl+N
fill Codice: N
fill Descrizione: Nord
keys Ctrl+S
see Salvat
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
do row: 2
fill Provvigione %: 2
press OK
keys F9 Return Return Escape
see Confermato
do show: Vendite > Agenti
open A1
press Modifica
fill Provvigione %: 6
keys Ctrl+S
see Salvato
do show: Archivi > Clienti e fornitori
open Forno Neri
press Modifica
press Condizioni
fill Zona: N
keys Ctrl+S
see Salvato
do show: Magazzino > Articoli
open MAC
press Modifica
fill Conto vendite: 40.01.002
fill Categoria: MA01
keys Ctrl+S
see Salvato

do copy the invoice as: NC
do row: 1
field Provvigione %: 5,00
field Conto: 40.01.001
keys Escape
do row: 2
field Provvigione %: 2,00
keys Escape
do copy the invoice as: FT
do row: 2
field Provvigione %: 2,00
keys Escape
keys F9 Return Return Escape
see Confermato
do row: 1
field Provvigione %: 6,00
field Conto: 40.01.002
keys Escape
do show: Vendite > Statistiche di vendita
pick Raggruppa per: Zona
pick E poi per: Categoria
press Stampa
press Avvia
printed N | Nord
printed MA01 | Macinacaffè | 190,00
