# The month's stock goes out to a market research institute, beside the printed inventory.
today 31/03/2026
begin in moved
choose Magazzino > Giacenze e valorizzazione
pick Stampa: Inventario
fill Articolo da: #INFOSCAN
press Stampa
press Avvia
see E' stato creato il file
keys Return
written lines *InfoscanINV.txt: 4
written *InfoscanINV.txt: SGBEmilia Forniture Srl31032026Via Roma 8
written *InfoscanINV.txt: Tazzine                                 PZ0000000                      00004300225022
close
close
