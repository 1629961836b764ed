#include "interface.h"
#include "picturesUI.h"

namespace {

TEST_F(Interface, DrawsItsComponents) {
    screen.add<picturesUI>();
    frame(2);
    expectPicture("components");
}

}  // namespace
