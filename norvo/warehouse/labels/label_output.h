// Where a run of labels goes: onto sheets, or to a label printer.
#pragma once

#include "norvo/warehouse/labels/label_printer.h"

#include <memory>

namespace norvo {

// Its calls answer false once the run is to stop; the person knows why.
class LabelOutput {
public:
    virtual ~LabelOutput() = default;

    virtual bool step() = 0;                                   // of the progress bar
    virtual bool stampa_n_etichette(const LabelJob& job) = 0;  // false: stop
    virtual void finish(Result walked = 0) = 0;                // with what ended the walk over the articles
};

// Each asks the person first. None: cancelled, or it doesn't open.
std::unique_ptr<LabelOutput> labels_on_sheets(int steps, int first = 1);  // its place on a begun sheet
std::unique_ptr<LabelOutput> labels_on_printer(LabelPrinterSetup setup, int steps);
// The one that the program's settings name; none, in silence, when they name none.
std::unique_ptr<LabelOutput> open_label_output(int steps, int first = 1);

}
