# On 2 January the year isn't open yet. What was counted on New Year's Eve would be the stock of a year ago, and all that was sold since would come off it.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Movimenti di magazzino
    file ~/conta.txt
    press Importa
today 02/01/2027
begin in counter
make file conta.txt: Articolo|Deposito|Quantità|Valore unitario;MAC|02|5|80
do take in
see Queste giacenze saranno quelle del 01/01/2026
picture counted-too-late
press Annulla
close
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
do take in
press Avvia
see importate: 1, Errori: 0
keys Return
close
choose Magazzino > Movimenti di magazzino
see 01/01/2027
