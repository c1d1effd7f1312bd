/*
 * Only registers the class; its whole behaviour is in the header.
 */
#include "content/tarrow/InputBlockerInputProcessor.h"

REGISTER(InputBlockerInputProcessor, c) {}
