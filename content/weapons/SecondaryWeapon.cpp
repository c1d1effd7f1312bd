#include "content/weapons/SecondaryWeapon.h"

REGISTER(SecondaryWeapon, c) {}
