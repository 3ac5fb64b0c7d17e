# Amounts, hours, numbers and names are read as people mean them, in fields and in searches.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
# a sign in a quantity is neither taken nor swallowed
fill-cell 1 Quantità: 5*3
see Scrivi un numero
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 1.200
picture order-of-machines
press Salva
close

# by its customer, though the text has digits
press Trova
type C00002
keys Return
see Nessuna scheda trovata
type C00001
keys Return
rows 2
press Trova
press Altre condizioni
type Creata da
keys Return
type Mario
keys Return
see Nessun utente si chiama così
keys Ctrl+A
type Amministratore
keys Return
see Creata da Amministratore
press OK
keys Return
field Data: 31/03/2026
close
# of all orders only that of the machines is so large
press Trova
press Altre condizioni
type Totale
keys Return
type >1.200~<12.000
press OK
keys Return
field Data: 31/03/2026
close
close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
press Destinazione e trasporto
fill Ora: 830
field Ora: 08:30
fill Ora: 9
field Ora: 09:00
fill Ora: 25:00
see Quest'ora non esiste
fill Ora: 18.05
field Ora: 18:05
press Spese e acconti
fill Trasporto: 1.200
field Trasporto: 1.200,00
fill Trasporto: 12.5
field Trasporto: 12,50
close
press Abbandona
close

choose Contabilità > Riepiloghi IVA
keys Ctrl+N
fill Registro: V1
fill Aliquota: 22
press Salva
keys Escape Return
press Modifica
fill Registro: A1
press Salva
see Salvato
close
choose Manutenzione > Diagnosi > Stato degli archivi
pick Pagina: Movimenti di magazzino
see Consolidati al
picture stock-dates
