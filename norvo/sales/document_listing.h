// The printed list of the year's sales documents. Those that are done with can be deleted after it.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIDF.h"

namespace norvo {

class DocumentListingPanel final : public Panel<LIDF::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
};

}
