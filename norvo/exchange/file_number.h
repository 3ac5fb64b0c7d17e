// The next number of a kind of file. File and number are there together, or neither is; no colleague takes
// the same one.
//
//     FileNumber number(SYST::last_edi_invoice);
//     if (!number.result().ok())
//         return number.result();
//     OutFile file(folder + ediel_format_filename("INVOIC", number.value()));
//     ... file.write, and store in a card that it has been sent
//     return number.commit(file);
#pragma once

#include "database/transaction.h"
#include "norvo/exchange/out_file.h"
#include "records/SYST.h"

namespace norvo {

class FileNumber {
public:
    // Others' writes wait from here on: gather first what the file says, and ask nothing meanwhile. After
    // `last` the numbers begin anew.
    explicit FileNumber(TypedField<SYST::Stored, std::int32_t> counter, std::int32_t last = 9'999'999);

    Result result() const { return taken; }
    std::int32_t value() const { return number; }
    // What else was written since then goes with them.
    Result commit(const OutFile& file);

private:
    Transaction transaction;
    const TypedField<SYST::Stored, std::int32_t> counter;
    std::int32_t number = 0;
    Result taken;
};

}
