# Who makes the code of an exemption as a copy of a rate's takes the rate out: exempt sales were charged with VAT.
today 31/01/2026
begin in counter
choose Contabilità > Aliquote IVA
type 22
keys Return Ctrl+D
fill Codice: ES18
fill Descrizione: Esente art. 10 n. 18
pick Operazione: Esente
keys Ctrl+S
see non ha IVA: lascia vuota l'aliquota
fill Aliquota %:
keys Ctrl+S
see Salvato ES18
