// Where this build is. Functions and not definitions, so that the compiled tests are the same in every checkout.
#pragma once

#include <QString>

namespace places {
QString source(); // the checkout
QString data();   // what lies beside the program: assets, the media engine
QString assets(); // for tests that read the program's own texts: assets::setFolder(places::assets())
} // namespace places
