// The list of the assets, their labels, and the register of depreciable assets that the law asks for.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/BEAM.h"
#include "panels/LICE.h"

namespace norvo {

void list_cespiti(const LICE::Options& wanted);  // the list, or the labels
Result list_beamm(const BEAM::Options& wanted);  // fails when its last page can't be stored

struct AssetListPanel final : Panel<LICE::Options> {
    Result run(const Options& wanted) override { return list_cespiti(wanted), 0; }
};

struct AssetRegisterPanel final : Panel<BEAM::Options> {
    Result run(const Options& wanted) override { return list_beamm(wanted); }
};

}
