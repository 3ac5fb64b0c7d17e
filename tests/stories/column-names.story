# A column of codes can show names, and keeps doing so.
begin in emilia
choose Archivi > Clienti e fornitori
choose Modifica > Colonne dell'elenco…
grey Nomi
type Banca
keys Return
press Nomi
press OK
row 1: Aurora Cassa Padana
quit
start again EMILIA
choose Archivi > Clienti e fornitori
row 1: Aurora Cassa Padana
# letters find it by that name too
keys End
type padana
not see Nessuna scheda
keys Return
field Ragione sociale: Bar Aurora
close

# Two fields of one name are told apart.
choose Vendite > Documenti di vendita
choose Modifica > Colonne dell'elenco…
type Indirizzo (
see Indirizzo (Destinazione)
keys End
see Importo 12
press Annulla
choose Archivi > Clienti e fornitori
choose Modifica > Colonne dell'elenco…
type Saldo (es. precedente
see Saldo (es. precedente)
