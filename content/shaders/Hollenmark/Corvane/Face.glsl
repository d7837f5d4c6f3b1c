#include "Character/Face"
