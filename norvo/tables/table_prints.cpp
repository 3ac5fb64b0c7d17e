#include "norvo/tables/table_prints.h"

#include "database/records.h"
#include "norvo/prints/report.h"
#include "norvo/session/records.h"

namespace norvo {

namespace {

// Its fields are known only by their ids.
class PlainTable final : public BasicReport {
public:
    explicit PlainTable(const archinfo& table)
        : BasicReport(table.code, 0, {.steps = get_num_in_file(table.code)})
        , table(table)
    {
    }

    void print_all(int key)
    {
        const Code row = (id("RO__") & 0xFFFF0000) | (table.code & 0xFFFF);
        std::vector<std::byte> record(static_cast<std::size_t>(table.record_length));
        database::Walk records(table.code, key);
        while (records.next(record) && step()) {
            fill_band(image_of(row), table.code, record);
            print_band(row);
        }
        fail(records.result());
        finish();
    }

private:
    const archinfo& table;
};

}

void printtab(const archinfo& table, int key)
{
    if (PlainTable report(table); report)
        report.print_all(key);
}

}
