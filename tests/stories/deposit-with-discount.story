# An invoice has given a customer's 15 % on deposits too, for their VAT code didn't say that they are no sale. It is credited as he paid it, and a new one with the same goods leaves them alone.
today 19/03/2026
steps N1
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Aliquote IVA
    open Escluso art. 15
    press Modifica
    pick Operazione: #
    keys Ctrl+S
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
begin in counter
make file articoli.csv: Codice,Descrizione,Unità di misura,IVA,Prezzo di vendita;CC,Cauzione carrello,PZ,N1,60
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 1, Errori: 0
keys Return
do N1: Esente
keys Ctrl+N
fill Cliente: C00002
fill Sconto: 15
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: CC
fill-cell 2 Quantità: 4
field Totale: 447,10
keys F9 Return Return Escape
see Confermato
do N1: Escluso art. 15
open FT
field Totale: 447,10
keys Ctrl+D
field Totale: 483,10
fill-cell 2 Quantità: 5
field Totale: 543,10
fill-cell 2 Quantità: 4
fill Tipo: NC
field Totale: 447,10
fill Tipo: FT
field Totale: 483,10
fill Tipo: NC
keys Ctrl+S
see Salvato
field Totale: 447,10

# Whoever types another VAT code there says what it is
press Modifica
fill-cell 2 IVA: 22
field Totale: 491,98
fill-cell 2 IVA: N1
field Totale: 483,10
fill-cell 2 IVA: 22
field Totale: 491,98
