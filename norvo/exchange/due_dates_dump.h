// What each customer owes, as a file for another program.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/DUSC.h"

namespace norvo {

// Writes dump_scadenzario.txt in the program's folder. It is no print, so it may run beside one.
Result dump_scadenzario_clienti();

// The same for a person, who is told where it is.
class DueDatesFile final : public Panel<DUSC::Options> {
public:
    Result run(const Options& wanted) override;
};

}
