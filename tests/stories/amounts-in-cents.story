# An invoice is paid in cents, whatever decimals its prices have: with others its total wasn't the sum above it.
today 12/03/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Archivio
fill Degli importi in euro: 3
see Gli importi in euro hanno 2 decimali
fill Degli importi in euro:
see Gli importi in euro hanno 2 decimali
fill Degli importi in euro: 2
fill Dei prezzi in euro: 3
press Salva
see Le impostazioni sono state salvate
