# A clerk tries a supplier's catalogue, reads what would change, and takes it.
today 31/03/2026
begin in counter
choose Magazzino > Categorie merceologiche
keys Ctrl+N
fill Codice: 10
fill Descrizione: Cucina
fill Ricarico: 30
keys Ctrl+S
close
close
choose Manutenzione > Scambio di file
press Listini
fill Fornitore: F00004
pick Crea le categorie merceologiche che mancano: Sì
fill Nella categoria: 10
fill Il codice inizia con: F_
pick Crea i produttori che mancano: Sì
press Salva
close

make file altro.txt: Listino
make records listino.txt: QVG 3 T;IS1 26 K1, 51 0007, 55 Ceramiche Alte, 105 CAF, 108 Caffetteria, 133 Piattino da bar, 488 100.00, 514 10.00, 527 5, 540 2, 584 x;IS2 26 TAZ, 51 0007, 55 Ceramiche Alte, 105 CAF, 108 Caffetteria, 133 Tazzina, 488 20, 584 x;IS3 26 K3, 51 0007, 105 CAF, 133 Zuccheriera, 488 dieci, 584 x;DS9 26 K9, 584 x
choose Magazzino > Aggiornamenti del fornitore
pick Da dove: Un file che scelgo
file ~/altro.txt
press Aggiorna
see Questo non è un file valido per l'aggiornamento degli articoli!
keys Return
make records errato.txt: QVG 3 T;IS3 26 K3, 51 0007, 105 CAF, 133 Zuccheriera, 488 dieci, 584 x
file ~/errato.txt
press Aggiorna
press Avvia
printed Respinto | 2 | K3 | Zuccheriera
close
see La prova non ha trovato nulla da scrivere
keys Return
file ~/listino.txt
press Aggiorna
see senza scrivere nulla
press Avvia
printed Solo controllo: non è stato scritto nulla
printed Importato | K1 | Piattino da bar
printed Respinto | 4 | K3 | Zuccheriera
printed Una cifra o una data è illeggibile.
picture of page catalogue-report
close
see nuovi: 1, modificati: 1, cancellati: 0, non presi: 2.
picture catalogue-tried
press Avvia
see Articoli nuovi: 1, modificati: 1, cancellati: 0, non presi: 2.
keys Return
close
close
choose Magazzino > Articoli
open K1
field Prezzo: 107,90
field Prezzo con IVA: 131,64
field Categoria: 10CAF
quit

# One that arrives by itself is taken, and its report waits until somebody has time
make records .local/share/norvo/COUNTER/COUNTER_In/qvgt: QVG 3 T;IS4 26 K4, 51 0007, 55 Ceramiche Alte, 105 CAF, 108 Caffetteria, 133 Lattiera, 488 30, 584 x;IS5 26 K5, 51 0007, 105 CAF, 133 Teiera, 488 dieci, 584 x
start again COUNTER
seconds pass 5
see È arrivato il listino qvgt.
see Articoli nuovi: 1, modificati: 0, cancellati: 0, non presi: 1.
picture catalogue-arrived
press Leggi il rapporto
printed Importato | K4 | Lattiera
printed Respinto | K5 | Teiera
close

# What the service calls its categories can be looked at and corrected
choose Magazzino > Tabelle > Categorie Quarvel
open CAF
field Categoria: 10CAF
picture supplier-categories
quit
