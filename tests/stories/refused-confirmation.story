# A kit, a description and an article without revenue account: the confirmation is refused, and nothing typed is lost.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00001
keys Return
type BAR
keys Return
see Corredo per bar
type 3
keys Return
cell 1 Quantità: 6
cell 2 Importo: 135,00
caret 3 Articolo
type #
keys Return
type Consegna al piano
keys Return Return
caret 4 Articolo
type NONE
keys Return
see Nessun articolo “NONE”
fill-cell 4 Articolo: POSA
fill-cell 4 Quantità: 2
keys F9
open Altra merce
see non è stato confermato per la riga 4, Posa in opera
keys Return
see Da confermare
cell 3 Descrizione: Consegna al piano
field Totale: 445,54

press Dettagli…
fill Conto: 40.01.002
press OK
keys F9 Return Return Escape
see Fattura 1 · Bar Aurora
see Confermato
press Scadenze
cell 2 Scadenza: 31/05/2026
cell 2 Importo: 222,77
close

# A day that is still to come is mended where it stands.
keys Ctrl+N
fill Cliente: C00002
fill Data: 20/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9
see La data è nel futuro
keys Return
focus Data
keys Escape

# Work is no goods: it has no stock, however much was sold.
choose Magazzino > Articoli
picture services-in-list
open POSA
field A magazzino: No
not see Giacenza
picture service-card
quit
