# The company charges transport by the article. What an order has agreed instead is what its document charges.
today 12/03/2026
begin in stockroom
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Spese di trasporto: per unità di articolo
press Salva
choose Magazzino > Articoli
open TAZ
press Modifica
press Acquisto
fill Spese di trasporto: 0,50
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
press Spese e acconti
field Trasporto: 20,00
fill Trasporto: 15
keys F9 Return Escape
see Confermato
press Evadi…
keys Return
press Spese e acconti
field Trasporto: 15,00
press Righe
fill-cell 1 Quantità: 30
press Spese e acconti
field Trasporto: 15,00
choose Archivi > Chiudi tutte le finestre
press Abbandona

# Where nothing was agreed, its rows give the charge, also while another customer stands there by a slip.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
keys F9 Return Escape
see Confermato
press Evadi…
keys Return
fill Cliente: C00003
press Continua
fill-cell 1 Quantità: 30
fill Cliente: C00002
press Spese e acconti
field Trasporto: 15,00
choose Archivi > Chiudi tutte le finestre
press Abbandona

# The copy of an order with the charge that was typed there has it for good once it is saved.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
press Spese e acconti
fill Trasporto: 12
press Righe
keys F9 Return Escape
see Confermato
keys Ctrl+D
keys F9 Return Escape
see Confermato
press Modifica
fill-cell 1 Quantità: 38
press Spese e acconti
field Trasporto: 12,00
