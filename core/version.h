#pragma once
// Sent with every call to the back end, which may ask for a newer one.

constexpr const char *kGameVersion = "1.0.0";
