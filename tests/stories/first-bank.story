# Customers pay to the firm's first account, unless it names another
today 07/01/2026
start
press Avanti
fill Ragione sociale: Pavimenti Ferri S.n.c.
fill Indirizzo: Via Vignolese 300
fill Località: Modena
fill CAP: 41125
fill Provincia: MO
fill Partita IVA: 02345670356
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Bianchi
fill Pagamento: BB30
keys Ctrl+S
fill Ragione sociale: Verdi
fill Pagamento: RB30FM
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: POSA
fill Descrizione: Posa in opera
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Archivi > Banche dell'azienda
keys Ctrl+N
fill Codice: BPER
fill Descrizione: Conto corrente BPER
press Nuovo IBAN
type IT37Y0538712900000001234567
keys Tab
press OK
keys Ctrl+S
fill Codice: BCC
fill Descrizione: Conto corrente BCC
press Nuovo IBAN
type IT52L0542811101000000777777
keys Tab
press OK
keys Ctrl+S Escape
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Rossi
press Condizioni
field Nostra banca: BPER

# So does one who was there before it.
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
press Scadenze
field Nostra banca: BPER

# An invoice that was written before it says where to pay, too.
keys Escape
press Abbandona
open Bianchi
keys F9
press Avvia
printed IT37 Y053 8712 9000 0000 1234 567
press Non ora
choose Archivi > Chiudi tutte le finestre

# His order from before it does too. Bills have no account until they are given to one.
choose Ordini > Ordini clienti
open Bianchi
press Conferma
keys Return Escape F6
press Evadi
press Scadenze
field Nostra banca: BPER
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
press Scadenze
field Nostra banca:

# Nor do they where the terms are corrected; an account that was typed stays.
steps pay
    press Righe
    fill Pagamento: #
    press Scadenze
do pay: BB30
field Nostra banca: BPER
do pay: RB30FM
field Nostra banca:
fill Nostra banca: BCC
do pay: RB3060
field Nostra banca: BCC
