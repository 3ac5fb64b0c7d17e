// The goods bought and sold within the European Union, a record for each row: typed on their card, or made
// of the loads and the sales documents of a period.
#pragma once

#include "norvo/cards/makers.h"
#include "norvo/prints/panel.h"
#include "panels/GEIN.h"
#include "records/DBDF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"

namespace norvo {

std::unique_ptr<CardLogic> new_intrastat();
std::int32_t NextDIRegNum();  // a proposal: the database gives the number

constexpr int quarter_of_month(int month)
{
    return (month - 1) / 3 + 1;
}

// The company's own where the article has none.
std::string province_of_origin(RecordView<DBMG::Stored> article);

// They print the records, and store them where that is wanted. After a stop or a failure those stored so far
// stay, and the same period can be run again for the others.
Result genera_AcquistoDI_from_MV(const GEIN::Options& wanted);  // purchases, of loads
Result genera_CessioneDI_from_DF(const GEIN::Options& wanted);  // sales, of documents

// Whether the next run still has to take these goods: it can't once they are deleted. In a firm that has
// never stored records none wait.
bool awaits_intrastat(const Filed<DBDF::Stored>& document);
bool awaits_intrastat(const Filed<DBMV::Stored>& movement);
// Names them, and asks whether they may be deleted all the same. True at once when none wait.
bool may_stay_undeclared(const std::vector<std::string>& waiting);

class IntrastatPanel final : public Panel<GEIN::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override { propose_period(); }
    void rules() override;
    Refusal check() override;
    void propose_period();
};

}
