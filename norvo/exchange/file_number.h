// The next number of a kind of file. File and number are there together, or neither is; no colleague takes
// the same one.
//
//     FileNumber number(SYST::last_edi_invoice, [&](std::int32_t next) {
//         return folder + ediel_format_filename("INVOIC", next);
//     });
//     if (!number.result().ok())
//         return number.result();
//     OutFile file(number.path());
//     ... file.write, and store in a card that it has been sent
//     return number.commit(file);
#pragma once

#include "database/transaction.h"
#include "norvo/exchange/out_file.h"
#include "records/SYST.h"

#include <functional>
#include <string>

namespace norvo {

class FileNumber {
public:
    // Others' writes wait from here on: gather first what the file says, and ask nothing meanwhile. After
    // 9.999.999 the numbers begin anew. A file that has left stays: after a backup has come back, its number
    // is passed.
    FileNumber(TypedField<SYST::Stored, std::int32_t> counter,
        const std::function<std::string(std::int32_t number)>& path);

    Result result() const { return taken; }
    std::int32_t value() const { return number; }
    const std::string& path() const { return place; }
    // What else was written since then goes with them.
    Result commit(const OutFile& file);

private:
    Transaction transaction;
    const TypedField<SYST::Stored, std::int32_t> counter;
    std::int32_t number = 0;
    std::string place;
    Result taken;
};

}
