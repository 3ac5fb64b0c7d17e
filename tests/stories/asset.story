# A van is bought in the journal, gets its card, is depreciated, and stands in the register.
today 31/12/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 06/03/2026
keys Return
type FA
keys Return
type F00005
keys Return
type 91
keys Return Return
type-rows 1: 02.01.006 | 12000 | 22
keys Ctrl+S
see usa un conto di cespiti
picture asset-question
keys Return
cell 1 Conto: 02.01.006
cell 1 Importo: 12.000,00
keys Ctrl+L
cell 1 Importo: 23.235.240
keys Ctrl+L
fill-cell 1 Descrizione: Furgone
keys Ctrl+S
see non ha la categoria
caret 1 Categoria
type AM
keys Return
cell 1 Nome della categoria: Automezzi
picture asset-from-entry
keys Ctrl+S
see Salvato: Registrazione 1

# A roof rack raises its value.
type 10/04/2026
keys Return
type FA
keys Return
type F00005
keys Return
type 140
keys Return
type 10/04/2026
keys Return
type-rows 1: 02.01.006 | 500 | 22
keys Ctrl+S
press Movimenti
keys Ctrl+S
see non indica il cespite
picture asset-movement-without-asset
press Annulla
caret 1 Cespite
fill-cell 1 Cespite: 1260002
see non è in archivio
keys F4
open Furgone
to-cell 1 Movimento
type Inc
keys Tab
cell 1 Cespite: 1260001
cell 1 Descrizione: Furgone
cell 1 Movimento: Incremento
picture asset-movement-from-entry
keys Ctrl+S
see Salvato: Registrazione 2
close

# Saved again, the purchase shows what it has made, without a question.
open 91
press Modifica
fill-cell 1 Descrizione: Furgone usato
keys Ctrl+S
cell 1 Azione: Aggiorna
cell 1 Cespite: 1260001
fill-cell 1 Importo: 11000
keys Ctrl+S
see diverso dal valore del bene
press Annulla
fill-cell 1 Importo: 12000
keys Ctrl+S
see Salvato: Registrazione 1
close

# The same with the movement, which stays with its asset.
open 140
press Modifica
fill-cell 1 Descrizione: Portapacchi
keys Ctrl+S
cell 1 Azione: Aggiorna
cell 1 Movimento: Incremento
keys Ctrl+S
see Salvato: Registrazione 2
close
close

choose Contabilità > Cespiti
row 1: 1260001 Furgone AM
open Furgone
field Valore aggiornato: 12.500,00
cell 1 Movimento: Incremento
press Modifica
fill-cell 2 Data: 31/12/2026
type Amm
keys Return
type 10
keys Return Return
cell 2 Importo: 1.250,00
field Residuo: 11.250,00
picture asset-card
keys Ctrl+PageDown
field Documento n.: 91
picture asset-card-more
keys Ctrl+S
see Salvato: Furgone
press Note
type In garanzia
keys Ctrl+S Ctrl+S
press Note •
see In garanzia
keys Escape
close
close

choose Contabilità > Registro dei beni ammortizzabili
picture asset-register-panel
press Stampa
press Avvia
printed 06/03/2026 | Acquisto | 91 | 12.000,00 | 12.000,00 | 12.000,00
printed 31/12/2026 | Ammortamento | 10,00 | 1.250,00 | 12.500,00 | 1.250,00 | 11.250,00
picture of page asset-register
close
close

choose Contabilità > Elenco dei cespiti
picture asset-list-panel
press Stampa
press Avvia
printed 1260001 | Furgone | 12.500,00 | 1.250,00 | 11.250,00
picture of page asset-list
close
close

# What is sold is there already, so a sale proposes a movement.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 5
to-cell 1 Conto
type-rows 1: 02.01.006 | 5000 | 22
keys Ctrl+S
see usa un conto di cespiti
keys Return
fill-cell 1 Cespite: 1260001
to-cell 1 Movimento
type Ven
keys Ctrl+S
see lascia l'azienda per intero?
keys Return
see Salvato: Registrazione 3
close

# It was no van: the movement goes, and nothing is left to ask.
open FV
press Modifica
fill-cell 1 Conto: 40.01.001
keys Ctrl+S
see Salvato: Registrazione 3
close

# Who sells a part for more than is left of the whole can't mean that without a word, as on its own card.
keys Ctrl+N Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 6
to-cell 1 Conto
type-rows 1: 02.01.006 | 15000 | 22
keys Ctrl+S
see usa un conto di cespiti
keys Return
fill-cell 1 Cespite: 1260001
to-cell 1 Movimento
type Ven
keys Ctrl+S
press Solo in parte
see superano il valore del bene
keys Escape
caret 1 Importo
press Annulla
