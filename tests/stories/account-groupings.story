# Sub-accounts from a file have the grouping that stands there, not that of their account.
today 31/03/2026
begin in emilia
choose Contabilità > Raggruppamenti dei conti
press Nuovo
fill Codice: AA
fill Descrizione: Ricavi da seguire
press Salva
press Annulla
close
make file conti.txt: PCCD \ Codice|PCDE \ Descrizione|PCGR \ Raggruppamento;40.01.077|Vendite in fiera|AA;40.01.001|Vendite di merci|AA
choose Manutenzione > Importa…
pick Archivio: Piano dei conti
file ~/conti.txt
press Importa
press Avvia
see importate: 2, Errori: 0
keys Return
close
choose Contabilità > Piano dei conti
open 40.01.077
field Raggruppamento: AA
close
open 40.01.001
field Raggruppamento: AA
quit
