#pragma once

#include <libxml/xmlerror.h>
#include <libxml/xmlversion.h>

/// What libxml2 hands to whoever notes its errors: constant since version 2.12.
#if LIBXML_VERSION >= 21200
using XmlErrorPointer = const xmlError *;
#else
using XmlErrorPointer = xmlErrorPtr;
#endif
