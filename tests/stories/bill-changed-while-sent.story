# A colleague changes a bill while its file is written. Who has sent the file marks its bills all the same; who hasn't writes it anew.
steps write file
    choose Vendite > Effetti e file RiBa
    pick Stampa: File RiBa
    file ~/riba.txt
    press Stampa
    press Avvia
    see Vuoi segnare
steps change due to
    choose Vendite > Effetti
    open 984,87
    press Modifica
    fill Scadenza: #
    keys Ctrl+S
    see Salvato

today 31/03/2026
begin in billed
open the network
at anna
start --client
press È la stessa

at server
do write file
at anna
do change due to: 15/05/2026
at server
press Segna
see questi effetti, e il file ha i dati di prima.
see 1 Bar Aurora
picture bill-changed-while-sent
press Rifaccio il file
close
do write file
written riba.txt: 150526

at anna
keys Ctrl+W Ctrl+W
do change due to: 16/05/2026
at server
press Segna
press Segna
close
choose Vendite > Effetti
open 984,86
see Definitivo
close
open 984,87
see Definitivo
field Scadenza: 16/05/2026
