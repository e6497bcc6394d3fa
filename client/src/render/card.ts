/**
 * Pictures that one program may read at once. An iPhone's card has no room for more, where a desktop's often has for 32:
 * what passes this is missing there, and nowhere else.
 */
export const PICTURES_AT_ONCE = 16;
