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
