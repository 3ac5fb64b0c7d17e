# Stock that was valued by the crate: who brings it in reads what it will be worth here, before it is stored. Full crates and loose bottles have a line each.
steps take stock
    pick Archivio: Movimenti di magazzino
    file ~/giacenze.csv
    press Importa
    press Avvia
today 01/10/2026
begin in emilia
make file articoli.csv: Codice,Descrizione,Unità di misura,Seconda unità,Pezzi per confezione,IVA;PILS33,Birra Pils 33 cl,BT,CS,24,22;ACQUA,Acqua,BT,CS,12,22
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 2, Errori: 0
keys Return
make file giacenze.csv: Articolo,UM,Quantità,Costo;PILS33,CS,100,"18,45";ACQUA,CS,10,"2,50"
do take stock
see Nel file queste giacenze valgono 1.870,00, e qui varrebbero 1.873,20
keys Return
close

choose Manutenzione > Impostazioni dell'azienda
press Archivio
fill Dei prezzi in euro: 5
press Salva
keys Return
close
choose Manutenzione > Importa…
make file giacenze.csv: Articolo,UM,Quantità,Costo;PILS33,CS,100,"18,45";PILS33,BT,7,"0,77";PILS33,BT,5,"0,77";ACQUA,CS,10,"2,52"
do take stock
see Errori: 1
see In questo deposito l'articolo ha già la sua giacenza iniziale
see Articoli con la loro giacenza iniziale: 2
keys Return
close
choose Magazzino > Articoli
open PILS33
press Progressivi
field Iniziale: 2.407
