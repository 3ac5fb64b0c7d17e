// The printed list of the year's sales documents. Those that are done with can be deleted after it.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIDF.h"
#include "records/DBDF.h"

#include <span>

namespace norvo {

// Gets the documents of a whole list, in its order, for the courier who collects their goods. After a
// failure, which it has told, none is deleted.
using CourierFile = Result (*)(std::span<const Record<DBDF::Stored>> documents);
void install_courier_file(CourierFile write);

class DocumentListingPanel final : public Panel<LIDF::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

}
