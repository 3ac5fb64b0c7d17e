# A customer's bank from his IBAN, by keyboard alone: split, checked, and kept for the next one.
today 12/03/2026
start
keys Return
type Emilia Forniture
press Avanti
keys Return Return
type BANCHE
keys Return
keys Return Return
keys Return
keys Return
choose Archivi > Clienti e fornitori
keys Ctrl+N
type C00001
keys Tab
type Zanetti Edilizia
press Nuovo IBAN
focus IBAN

# as it stands on the letter, in groups; one wrong figure is noticed
type it60 x054 2811 1010 0000 0123 457
keys Tab
see Le coordinate bancarie non sono corrette
press Annulla
focus IBAN
keys Backspace
type 6
keys Tab
field Codice banca: B00001
fill Banca: Popolare di Parma
keys Return
focus Banca
field Banca: B00001
field Conto corrente: 000000123456
field CIN: X
field IBAN: IT60X0542811101000000123456
keys Ctrl+S

# the next account at the same branch finds its bank
fill Ragione sociale: Forlì Arredi
press Nuovo IBAN
type IT52L0542811101000000777777
keys Tab
field Banca: Popolare di Parma
keys Escape
press Abbandona
press Annulla
press Abbandona

# the company's own account takes its coordinates from there
choose Archivi > Banche dell'azienda
keys Ctrl+N
type SEDE
keys Tab
type Conto di sede
keys Tab
type B00001
keys Tab
field Conto corrente:
type 000000123456
keys Tab Tab
type 60
keys Tab
field IBAN: IT60X0542811101000000123456
keys Ctrl+S

# or from its whole IBAN
fill Codice: POPOLA
fill Descrizione: Secondo conto
press Nuovo IBAN
type IT42D0103014200000000123456
keys Tab
field Codice banca: POPOLA
field Banca: Banca POPOLA
fill IBAN: IT52L0542811101000000777777
field Banca: Popolare di Parma
press OK
focus Banca
field Banca: B00001
field Conto corrente: 000000777777
field IBAN: IT52L0542811101000000777777
keys Ctrl+S
keys Escape
row 1: POPOLA Secondo conto

choose Archivi > Banche
row 1: B00001 Popolare di Parma
close

# a supplier from whom tax is withheld gets his payee when he is saved
choose Archivi > Clienti e fornitori
keys Ctrl+N
type F
keys Tab
type Studio Rossi
press Contabilità
fill Percipiente: Sì
keys Ctrl+S
see percipiente di questo fornitore
press Crea il percipiente
press Annulla
open Studio Rossi
press Contabilità
field Codice percipiente: P00002
keys Escape

# and so does one whom the archive has already
open F00000
press Modifica
press Contabilità
fill Percipiente: Sì
keys Ctrl+S
keys Return
see Salvat
press Contabilità
field Percipiente: Sì
field Codice percipiente: P00000
close

# but not for who leaves the question
choose Archivi > Clienti e fornitori
keys Ctrl+N
type F
keys Tab
type Studio Verdi
press Contabilità
fill Percipiente: Sì
keys Ctrl+S Escape
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Archivi > Percipienti
row 1: P00000 Dogana
row 2: P00002 Studio Rossi
not see Verdi
quit
