# What was paid for an order comes into its first document, and into no other.
today 12/03/2026
begin in counter
choose Ordini > Ordini clienti
open Bar Aurora
press Modifica
press Spese e acconti
fill Trasporto: 20
fill Caparra: 700
fill Contrassegno: 50
keys Ctrl+S
see Salvato
close
choose Vendite > Documenti di vendita
# What another customer has paid himself stays
keys Ctrl+N
fill Cliente: C00003
press Spese e acconti
fill Caparra: 50
press Righe
fill Da ordine n.: 1
press Continua
press Spese e acconti
field Caparra: 50,00
keys Escape
press Abbandona
keys Ctrl+N
fill Cliente: C00001
fill Da ordine n.: 1
keys Return
press Spese e acconti
field Caparra: 700,00
press Righe
fill-cell 1 Quantità: 20
keys Ctrl+E Ctrl+E
fill Da ordine n.: 1
keys Return
fill-cell 1 Quantità: 20
press Spese e acconti
field Trasporto: 20,00
field Caparra: 700,00
field Contrassegno: 50,00
press Riferimenti
field Numero interno: 1
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Da ordine n.: 1
press Spese e acconti
field Trasporto: 20,00
field Caparra:
field Contrassegno:
keys Escape
press Abbandona
close
# More was paid than the goods are worth: the invoice asks for nothing, and says what is left.
close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Spese e acconti
fill Caparra: 300
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
press Spese e acconti
field Caparra: 231,80
keys F9 Return Return Escape
see Nell'incasso della caparra scrivi la partita 26
see Da scalare o rimborsare: caparra dell'ordine 1, 68,20
# Who lowers it is told what it has paid already.
close
press Modifica
press Spese e acconti
fill Caparra: 200
keys Ctrl+S
see hanno già scalato una caparra di 231,80
see Fattura 1 del 12/03/2026
press Annulla
fill Caparra: 240
keys Ctrl+S
see Salvato
# The money came before the invoice: its entry is still to name what it pays.
close
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Spese e acconti
fill Caparra: 100
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
keys F9 Return Return Escape
see Nell'incasso della caparra scrivi la partita 26
keys Ctrl+D
not see Nell'incasso
kill
