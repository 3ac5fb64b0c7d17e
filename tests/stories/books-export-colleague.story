# A colleague exports all books: the files lie in her own folder, and the end says where.
today 31/03/2026
begin in emilia
open the network
at anna
start --client
press È la stessa
choose Manutenzione > Esporta tutti gli archivi…
press Avvia
see Esportazione completata
see desk-anna/.local/share/norvo/EMILIA.SOLV310326
picture books-export-colleague
keys Return
written tables.map: [QX_Zone 6
quit
