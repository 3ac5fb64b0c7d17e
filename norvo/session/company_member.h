// The windows of the open company belong to one member, and close with its sons.
#pragma once

namespace norvo {

inline constexpr int company_member = 2;

}
