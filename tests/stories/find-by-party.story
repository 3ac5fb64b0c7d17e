# Open items are found by whom they are about.
today 31/03/2026
begin in booked
choose Contabilità > Partite
press Trova
type Hotel
keys Return
see Cliente/fornitore
see Hotel Gabbiano
not see Bar Aurora
picture found-items

# An amount of the journal is found as its list shows it: an invoice and its payment.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
press Trova
type 1364,39
keys Return
rows 2
see 1.364,39
not see 2.491,20
