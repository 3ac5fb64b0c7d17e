# In January one desk still bills the old year while another begins the new one. Invoices and debit notes share
# their numbers: the second desk waits for the first, and each year counts on by itself.
today 31/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Fattura 1
quit
today 07/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
at server
choose Archivi > Cambia esercizio
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: ND
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return
see Nota di debito 2
at anna
while F9: at server
keys Return Escape
see Nota di debito 2
see Confermato
at anna
keys Return
see Fattura 1

# The old year loses its last delivery note, and is copied, while her question stands
at server
keys Escape Home
press Elimina
see 31/12/2026 DT 1
press Elimina
choose Manutenzione > Copia di sicurezza
see Copia di sicurezza fatta
press OK
at anna
keys Return Escape
see Confermato
field Numero: 1
field Data: 07/01/2027

# A new delivery note takes the number of the deleted one, in its own year alone
at server
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
field Numero: 1
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see DdT 1
field Data: 31/12/2026
keys Escape
row 1: 31/12/2026 FT 1
row 2: 31/12/2026 ND 2
row 3: 07/01/2027 FT 1
