// Who is beyond the credit that was granted, and which orders and documents wait for that reason.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/DFDA.h"
#include "panels/LCFF.h"

namespace norvo {

class OverCreditPanel final : public Panel<LCFF::Options> {
public:
    Result run(const Options& wanted) override;
};

class AuthorisationsPanel final : public Panel<DFDA::Options> {
public:
    Result run(const Options& wanted) override;
};

}
