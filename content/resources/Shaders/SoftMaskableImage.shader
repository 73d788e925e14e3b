A soft edge for what lies below a mask. Drawn as a plain one.
