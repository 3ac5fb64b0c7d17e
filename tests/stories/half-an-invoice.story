# An invoice has two instalments, a line each, and one has a date that doesn't exist: the other waits for it. Both come from the log, once
# that is corrected.
today 12/01/2026
begin in counter
make file partite clienti.csv: Cliente|Tipo doc.|Numero|Data|Totale|Importo|Scadenza;C00001|FT|2105/A|31/11/2025|385,85|192,93|31/12/2025;C00001|FT|2105/A|30/11/2025|385,85|192,92|31/01/2026;C00001|FT|2106/A|30/11/2025|10|10|31/01/2026
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/partite clienti.csv
press Importa
press Avvia
see Schede importate: 1, Errori: 2
press Chiudi
written *partite clienti.err: Un'altra riga di questo documento è stata rifiutata
change file *partite clienti.err: 31/11/2025 => 30/11/2025
file *partite clienti.err
press Importa
press Avvia
see Schede importate: 1, Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
open 2105/A
see 385,85
press Scadenze
see 192,93
see 192,92
