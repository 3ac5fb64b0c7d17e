# A firm's own register of purchases isn't saved before it says so: the VAT in it was owed instead of deducted.
today 31/01/2026
begin in counter
choose Contabilità > Registri IVA
keys Ctrl+N
fill Codice: A2
fill Descrizione: Acquisti agriturismo
keys Ctrl+S
see Questo campo è obbligatorio
focus Tipo
pick Tipo: Acquisti
keys Ctrl+S
see Salvato A2
