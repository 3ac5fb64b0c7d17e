// The options of the open company, kept in its status record and in the common data.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/XAZI.h"

namespace norvo {

class CompanySettings final : public Panel<XAZI::Options> {
public:
    // Writes only what differs from what the panel showed: others may have changed the rest meanwhile.
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
    bool may_close() override;
    Result begin_management(const Options& wanted);

    Options saved;
};

}
