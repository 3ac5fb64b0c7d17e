// How stored values are shown and typed that mean more than their bytes: places in a list, amounts in two
// currencies. Fields name their conversion by its place in a pool that the dictionary carries.
#pragma once

namespace norvo {

void install_conversions();

}
