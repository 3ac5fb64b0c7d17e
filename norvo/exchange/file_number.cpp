/*
 * Reserves the next number of a counter inside a transaction and makes it lasting only together
 * with its file. The constructor finds the number and writes it. Then commit puts the file in
 * place first and closes the transaction after it, so that a failure there can still take the file
 * back.
 */
#include "norvo/exchange/file_number.h"

#include "common/errors-sales.h"
#include "database/client.h"
#include "kt4/files/path.h"
#include "norvo/session/company_records.h"

namespace norvo {

FileNumber::FileNumber(TypedField<SYST::Stored, std::int32_t> counter,
    const std::function<std::string(std::int32_t number)>& path)
    : counter(counter)
{
    constexpr std::int32_t last = 9'999'999;
    Record<SYST::Stored> status;
    taken = ZRTUpdate_Local_Systatus(status);
    number = std::max(status[counter], 0);
    // With the counter at 41 and a file 42 already there, 43 is taken.
    do {
        number = number < last ? number + 1 : 1;
        place = path(number);
    } while (FAFileExists(place) == 1 && number < last);
    if (taken.ok())
        taken = ZRTWrite_Systatus(status.set(counter, number));
}

Result FileNumber::commit(const OutFile& file)
{
    if (!taken.ok())
        return taken;
    if (!file.check_place().ok())
        return refusal::file_not_created;
    if (const Result written = file.commit(); !written.ok())
        return written;
    if (const Result committed = transaction.commit(); !committed.ok()) {
        ignore(FADelete(file.path()), "the next file takes its number, and so its place");
        return committed;
    }
    company_status().set(counter, number);
    return 0;
}

}
