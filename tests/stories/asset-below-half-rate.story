# A building is written off by less than half its rate: what is lost for good has a column of its own in the list, whose lines add up.
today 31/12/2026
begin in emilia
choose Contabilità > Cespiti
keys Ctrl+N
fill Descrizione: Capannone
fill Categoria: AM
fill Acquistato il: 01/03/2020
fill Valore del bene: 12500000
fill-cell 1 Data: 31/12/2025
fill-cell 1 Movimento: Ammortamento
fill-cell 1 Ordinario %: 3
keys Ctrl+S
see Salvato
close
choose Contabilità > Elenco dei cespiti
press Stampa
press Avvia
printed Capannone | 12.500.000,00 | 375.000,00 | 875.000,00 | 11.250.000,00
printed Totale | 12.500.000,00 | 375.000,00 | 875.000,00 | 11.250.000,00
picture of page asset-list-half-rate
