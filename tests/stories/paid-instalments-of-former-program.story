# The list of due dates of the program before has a line for each that is still open. Where the first instalment has been paid, what the other one says is owed.
today 01/07/2026
begin in emilia
make file scadenze clienti.txt: Cliente|Tipo|Numero|Data|Totale|Importo|Scadenza;C00001|FT|2130|03/05/2026|878,03|439,02|31/07/2026;C00002|FT|2244|25/06/2026|346,76|173,38|31/07/2026;C00002|FT|2244|25/06/2026|346,76|173,38|31/08/2026
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/scadenze clienti.txt
press Importa
press Avvia
see Schede importate: 2, Errori: 0, Warning: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
open C00002
field Saldo: 346,76
close
open C00001
field Saldo: 439,02

close
choose Archivi > Chiudi tutte le finestre

# Who is reminded of the rest reads what his invoice came to.
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
fill al: 31/08/2026
press Stampa
press Avvia
printed 2130 | 878,03 | 439,02 | 439,02
picture of page paid-instalments-reminded
