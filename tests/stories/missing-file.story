# A program that has lost one of its files says which, and ends.
today 12/03/2026
start-without norvo.res
see manca il file norvo.res
press OK
ended 1
