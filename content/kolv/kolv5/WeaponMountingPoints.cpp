/*
 * Registers the node; its lookup by names such as "2left" is inline.
 */
#include "content/kolv/kolv5/WeaponMountingPoints.h"

REGISTER(WeaponMountingPoints, c) {}
