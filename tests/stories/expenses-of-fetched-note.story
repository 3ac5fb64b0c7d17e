# A delivery note has brought goods for 20 of transport and 5 of packing. The invoice that pays them with others that stay here charges both: the note gets no other.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Vendite > Documenti di vendita
do new: DT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Trasporto: 20
fill Imballo: 5
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill Causale: RIT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 35
keys Ctrl+S
open già ritirata
see Salvato
press Spese e acconti
field Trasporto: 20,00
field Imballo: 5,00

# Without that invoice the note charges them again, once.
close
press Elimina
press Elimina
do new: FT
fill Causale: RIT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 35
keys Ctrl+S
open già ritirata
see Salvato
press Spese e acconti
field Trasporto: 20,00

# The company charges 0,50 for each piece. 20 was typed in place of the note's 5: the invoice charges 20 for these ten, and 12,50 for the others.
kill
begin in shelves
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Spese di trasporto: per unità di articolo
press Salva
choose Magazzino > Articoli
open ZUC
press Modifica
press Acquisto
fill Spese di trasporto: 0,50
keys Ctrl+S
see Salvato
do new: DT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
press Spese e acconti
field Trasporto: 5,00
fill Trasporto: 20
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill Causale: RIT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 35
keys Ctrl+S
open già ritirata
see Salvato
press Spese e acconti
field Trasporto: 32,50
